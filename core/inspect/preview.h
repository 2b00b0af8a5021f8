#pragma once
#include "system/bytes.h"

#include <string>
#include <string_view>

namespace inspect {

/// What is shown for a secret that the capture has blanked.
constexpr std::string_view redacted = "<redacted>";

/// Returns the beginning of readable text, or the size and first bytes of other data: "40 bytes · 0a0b…".
std::string byte_preview(ByteView);

} // namespace inspect

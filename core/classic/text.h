#pragma once
#include <string_view>

namespace classic {

/// Whether the service takes this text: UTF-8 that is not blank, not too long, and free of control characters.
bool is_sendable(std::string_view);

} // namespace classic

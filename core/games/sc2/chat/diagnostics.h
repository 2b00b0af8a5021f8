#pragma once

#include "system/environment.h"

#include <fmt/core.h>

#include <optional>
#include <string>

// The chat session's diagnostic lines name people and channels, so they go to standard error and to no file.

namespace sc2::chat {

/// Under `OMBRIVANTEL_TRACE`.
void chat_trace(std::string_view message);

/// Under `OMBRIVANTEL_TRACE` or `OMBRIVANTEL_PARTY_TRACE`.
void party_trace(Environment const&, std::string_view message);

/// "Some(3)" or "None".
std::string optional_text(std::optional<std::uint32_t>);

} // namespace sc2::chat

#pragma once

#include "core/trace.h"
#include "system/environment.h"

// The chat session's diagnostic lines name people and channels, so they go to standard error and to no file.

namespace sc2::chat {

using trace::optional_text;

/// Under `OMBRIVANTEL_TRACE`.
void chat_trace(std::string_view message);

/// Under `OMBRIVANTEL_TRACE` or `OMBRIVANTEL_PARTY_TRACE`.
void party_trace(Environment const&, std::string_view message);

} // namespace sc2::chat

#pragma once

#include "core/trace.h"
#include "system/environment.h"

// The chat session's diagnostics contain names, so they are written to standard error and never to a file.

namespace sc2::chat {

using trace::optional_text;

/// Prints the message if `OMBRIVANTEL_TRACE` is set.
void chat_trace(std::string_view message);

/// Prints the message if `OMBRIVANTEL_TRACE` or `OMBRIVANTEL_PARTY_TRACE` is set.
void party_trace(Environment const&, std::string_view message);

} // namespace sc2::chat

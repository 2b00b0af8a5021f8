/*
 * Gates the console output of chat diagnostics: the general trace switch opens both functions, the
 * environment variable only the party's.
 */
#include "core/games/sc2/chat/diagnostics.h"

#include "system/trace.h"

namespace sc2::chat {

void chat_trace(std::string_view message)
{
    if (trace::trace_enabled())
        trace_to_console(message);
}

void party_trace(Environment const& environment, std::string_view message)
{
    if (trace::trace_enabled() || environment.has("OMBRIVANTEL_PARTY_TRACE"))
        trace_to_console(message);
}

} // namespace sc2::chat

#pragma once

#include "core/games/sc2/chat/events.h"

namespace sc2::chat {

/// An event as one line of text, such as "0: <NITE> Kestrel: hi", so that tests read like a transcript.
std::string event_text(Sc2ChatEvent const&);

} // namespace sc2::chat

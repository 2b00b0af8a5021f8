#pragma once
#include "core/session/worker.h"

namespace session {

/// Signs in to StarCraft II, from the front door to the chat, and runs the session until it ends.
CoreResult<> sign_in_sc2(Worker&, ConnectRequest const&);

/// Returns the conversations to join again: no parties, no duplicates, and only as many as fit. If none are left,
/// returns the channel "General".
std::vector<sc2::ConversationKey> normalise_rejoin(std::vector<sc2::ConversationKey> const&);

} // namespace session

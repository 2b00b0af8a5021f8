#pragma once
#include "core/session/worker.h"

namespace session {

/// Takes StarCraft II through all stages, from the front door to its chat, and runs the session until it ends.
CoreResult<> sign_in_sc2(Worker&, ConnectRequest const&);

/// The conversations that can be joined again: no party, none twice, as many as fit; General if that leaves none.
std::vector<sc2::ConversationKey> normalise_rejoin(std::vector<sc2::ConversationKey> const&);

} // namespace session

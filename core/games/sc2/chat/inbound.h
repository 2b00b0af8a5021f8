#pragma once

#include "core/games/sc2/chat/session_state.h"

// What a record sets off, in the steps that the pump and the sign-in share. Each reports to the link's events.

namespace sc2::chat {

InboundRoute route_of(InboundNativeRecord const&);

/// Hands the record to the piece that it concerns. Where that has nothing to show, it reports `NoChange`.
CoreResult<> dispatch(SessionState&, InboundNativeRecord const&);

/// Reports the rosters whose members look different after this record, and asks for the portraits that are missing.
CoreResult<> refresh_appearances(SessionState&, NativeRecord const&);

/// The whole way of a record in a running session, whose queue of events is empty. It reports one event at least.
CoreResult<> take_in(SessionState&, InboundNativeRecord const&);

} // namespace sc2::chat

#pragma once

#include "core/games/sc2/chat/session_state.h"

// What a record sets off, in the steps that the pump and the sign-in share. Each reports to the link's events.

namespace sc2::chat {

InboundRoute route_of(InboundNativeRecord const&);

/// Hands the record to the piece that it concerns. Where that has nothing to show, it reports `NoChange`.
CoreResult<> dispatch(SessionState&, InboundNativeRecord const&);

/// Comes before a record is handled. One that is not about members finds the rosters up to date.
CoreResult<> prepare_for(SessionState&, NativeRecord const&);

/// Reports the rosters that are different after this record, and asks for the portraits that are missing.
/// In a crowd, and with more records waiting, it lets some of them gather first.
CoreResult<> refresh_appearances(SessionState&, NativeRecord const&);

/// The whole way of the next record in a running session, whose queue of events is empty. It reports one event at
/// least. Rosters that were put off don't wait for a record that has yet to come.
CoreResult<> take_in_next_record(SessionState&);

} // namespace sc2::chat

#pragma once

#include "core/games/sc2/chat/session_state.h"

// The steps of handling an inbound record, shared by the pump and the sign-in. Each step adds its events to the link.

namespace sc2::chat {

InboundRoute route_of(InboundNativeRecord const&);

/// Passes the record to the part of the session that handles it. Reports `NoChange` if there is no other event.
CoreResult<> dispatch(SessionState&, InboundNativeRecord const&);

/// Must run before a record is handled. Updates rosters that were postponed, unless this record may change them again.
CoreResult<> prepare_for(SessionState&, NativeRecord const&);

/// Reports the rosters that this record changed, and requests missing portraits. In large channels, the update is
/// postponed while more records are waiting.
CoreResult<> refresh_appearances(SessionState&, NativeRecord const&);

/// Reads and handles the next record of a running session. The event queue must be empty; at least one event is
/// reported. If no complete record is waiting, postponed rosters are reported at once.
CoreResult<> take_in_next_record(SessionState&);

} // namespace sc2::chat

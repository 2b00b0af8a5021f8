#pragma once
#include "core/games/sc2/native/protocol.h"
#include "core/inspect/inspected.h"

namespace inspect {

/// Reads a request by its route's layout, from the first bit after the routing header, and appends a row for each
/// field. Rows before a failure stay.
CoreResult<> dissect_outgoing_request(sc2::NativeProtocol const&, sc2::Route, sc2::bsn::BitReader&, InspectedFields&);

} // namespace inspect

#pragma once
#include "core/games/sc2/native/protocol.h"
#include "core/inspect/native_payload.h"

namespace inspect {

/// Names a request by its route and reads it by the schema, else by its layout, else as raw bits. The reader must be
/// positioned after the routing header.
NativePayload sent_payload(sc2::NativeProtocol const&, sc2::Route, sc2::bsn::BitReader const&);

} // namespace inspect

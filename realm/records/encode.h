#pragma once
#include "core/games/sc2/native/protocol.h"
#include "core/games/sc2/native/records/record.h"

namespace realm {

/// A record as a server sends it: routing header, body, and zero bits up to the byte boundary.
///
/// Wire fields that the typed record lacks are sent blank, and so are absent members that the wire requires, such as a
/// group's member count. A member's name is sent as its `toon_name`, not its `display_name`. A `Reflected` value has no
/// route of its own: send it with `NativeProtocol::encode_request`.
CoreResult<Bytes> encode_record(sc2::NativeRecord, sc2::NativeProtocol const& = sc2::NativeProtocol::builtin());

} // namespace realm

#pragma once
#include "core/capture/field_trace.h"
#include "core/games/sc2/native/protocol.h"
#include "core/games/sc2/native/records/record.h"

// Each function takes a reader that stands behind the routing header, and leaves it behind the body.

namespace sc2 {

struct DecodedRecord {
    /// Starts as the type that is cheapest to make and to replace, without clearing the room of the larger ones.
    DecodedRecord() : record(std::in_place_type<CommandResponse>) {}

    NativeRecord record;
    TypeId type_id = 0;
};

struct TracedNativeRecord {
    NativeRecord record;
    inspect::FieldTraces fields;
    TypeId type_id = 0;
};

/// Decodes what the server sent: into its own type where it has one, else as `Reflected`.
CoreResult<DecodedRecord> decode_record(NativeProtocol const&, RoutingHeader const&, bsn::BitReader&);

/// The same, with a trace of every field.
CoreResult<TracedNativeRecord> decode_record_traced(NativeProtocol const&, RoutingHeader const&, bsn::BitReader&);

/// Decodes what a client sent, for the requests that the schema describes.
CoreResult<DecodedRecord> decode_client_record(NativeProtocol const&, RoutingHeader const&, bsn::BitReader&);

} // namespace sc2

#pragma once
#include "core/capture/field_trace.h"
#include "core/games/sc2/native/protocol.h"
#include "core/games/sc2/native/records/record.h"

// Each function expects the reader at the end of the routing header, and leaves it at the end of the body.

namespace sc2 {

struct DecodedRecord {
    /// Starts as a `CommandResponse`, which is cheap to construct and to replace, without zeroing the whole variant.
    DecodedRecord() : record(std::in_place_type<CommandResponse>) {}

    NativeRecord record;
    TypeId type_id = 0;
};

struct TracedNativeRecord {
    NativeRecord record;
    inspect::FieldTraces fields;
    TypeId type_id = 0;
};

/// Decodes a record from the server: into its own type if it has one, otherwise as `Reflected`.
CoreResult<DecodedRecord> decode_record(NativeProtocol const&, RoutingHeader const&, bsn::BitReader&);

/// Like `decode_record`, but also returns a trace of every field.
CoreResult<TracedNativeRecord> decode_record_traced(NativeProtocol const&, RoutingHeader const&, bsn::BitReader&);

/// Decodes a record from a client, for the requests that the schema describes.
CoreResult<DecodedRecord> decode_client_record(NativeProtocol const&, RoutingHeader const&, bsn::BitReader&);

} // namespace sc2

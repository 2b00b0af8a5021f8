#pragma once
#include "core/capture/field_trace.h"
#include "core/games/sc2/native/protocol.h"
#include "core/games/sc2/native/records/record.h"

#include <cstdint>

namespace sc2 {

/// Decodes the records of one route into their own type, either live or with field traces. Both forms accept the same
/// bodies and return the same records, but the traced one stops when it has more fields than a viewer lists. The reader
/// must be at the start of the body, and ends after the last bit of the record.
class TypedDecoder {
public:
    /// Decodes without traces. Fills a blank record in place, which avoids a move.
    CoreResult<> fill(NativeRecord& blank, NativeProtocol const&, TypeId record_type, bsn::BitReader&) const;
    CoreResult<inspect::TracedRecord<NativeRecord>> traced(NativeProtocol const&, TypeId record_type,
                                                           bsn::BitReader&) const;

    /// The index of the decoder in the table of typed routes.
    std::uint8_t row = 0;
};

/// Null for unknown routes, and for routes that only the schema describes.
TypedDecoder const* typed_decoder(Route);

} // namespace sc2

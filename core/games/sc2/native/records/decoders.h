#pragma once
#include "core/capture/field_trace.h"
#include "core/games/sc2/native/protocol.h"
#include "core/games/sc2/native/records/record.h"

#include <cstdint>

namespace sc2 {

/// The decoder of a route whose records have a type of their own. Its two forms accept the same bodies and give the
/// same records, but the traced one stops when it has more fields than a viewer lists. Each takes a reader that stands
/// at the body and leaves it behind the last bit of the record.
class TypedDecoder {
public:
    /// The live form. It fills a record that holds nothing yet, which spares moving it.
    CoreResult<> fill(NativeRecord& blank, NativeProtocol const&, TypeId record_type, bsn::BitReader&) const;
    CoreResult<inspect::TracedRecord<NativeRecord>> traced(NativeProtocol const&, TypeId record_type,
                                                           bsn::BitReader&) const;

    /// The decoder's row in the table of typed routes.
    std::uint8_t row = 0;
};

/// Null for a route that only the schema describes, and for an unknown one.
TypedDecoder const* typed_decoder(Route);

} // namespace sc2

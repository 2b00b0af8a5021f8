#pragma once
#include "core/games/sc2/bsn/codec.h"

// What the decoder and the encoder both need to know of a type.

namespace sc2 {
struct WireLayout;
}

namespace sc2::bsn {

/// Values nest no deeper, aliases counted. Without a bound, a schema that refers to itself would let a peer use up
/// the stack.
constexpr unsigned nesting_limit = 128;

CoreResult<> check_nesting(unsigned nesting);

/// Read as empty, a struct of unknown members would take no bits, and all records behind it would be misread.
CoreResult<> check_members_known(NativeTypeDescription const&);

/// The reflection that holds beneath a type which travels in its declared order, if it may.
CoreResult<Reflection> reflected_scope(NativeTypeDescription const&, WireLayout const*, Reflection);

/// The range of what is sent first: the value, the tag, or the length. For a string that is its length in bytes.
CoreResult<BsnRange> numeric_range_of(NativeTypeDescription const&);

CoreResult<TypeId> element_type_of(NativeTypeDescription const&);

} // namespace sc2::bsn

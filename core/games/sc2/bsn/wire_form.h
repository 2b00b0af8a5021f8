#pragma once
#include "core/games/sc2/bsn/codec.h"

// Properties of types that both the decoder and the encoder need.

namespace sc2 {
struct WireLayout;
}

namespace sc2::bsn {

/// The maximum nesting of values, including aliases. Without this limit, a peer could overflow the stack through a
/// recursive type.
constexpr unsigned nesting_limit = 128;

CoreResult<> check_nesting(unsigned nesting);

/// Refuses a struct whose members are unknown. If it were read as empty, all following records would be misread.
CoreResult<> check_members_known(NativeTypeDescription const&);

/// The `Reflection` for the parts of a type that is sent in declared order. Fails if the type needs a wire layout.
CoreResult<Reflection> reflected_scope(NativeTypeDescription const&, WireLayout const*, Reflection);

/// The range of what is sent first: the value, the tag, or the length. For a string that is its length in bytes.
CoreResult<BsnRange> numeric_range_of(NativeTypeDescription const&);

CoreResult<TypeId> element_type_of(NativeTypeDescription const&);

} // namespace sc2::bsn

#pragma once
#include "core/games/sc2/bsn/value.h"

// Typed access to the parts of a decoded value. Each function looks inside present optionals, and fails as `Native`
// with "<label> is not ..." if the value has another kind.

namespace sc2::bsn {

/// The value inside any number of present optionals; an absent optional stays as it is.
BsnValue const& unwrapped(BsnValue const&);

CoreResult<Int128> expect_integer(BsnValue const&, std::string_view label);
CoreResult<ByteView> expect_bytes(BsnValue const&, std::string_view label);
CoreResult<BsnArray const*> expect_array(BsnValue const&, std::string_view label);
CoreResult<BsnChoice const*> expect_choice(BsnValue const&, std::string_view label);
CoreResult<BsnStruct const*> expect_struct(BsnValue const&, std::string_view label);

/// Fails with "native struct is missing <name>". So do the functions below, which also check the kind of the field.
CoreResult<BsnValue const*> field(BsnStruct const&, std::string_view name);

CoreResult<Int128> integer_field(BsnStruct const&, std::string_view name);
CoreResult<Int128> integer_field(BsnStruct const&, std::string_view name, std::string_view label);
CoreResult<ByteView> bytes_field(BsnStruct const&, std::string_view name, std::string_view label);
CoreResult<BsnArray const*> array_field(BsnStruct const&, std::string_view name, std::string_view label);
CoreResult<BsnChoice const*> choice_field(BsnStruct const&, std::string_view name, std::string_view label);
CoreResult<BsnStruct const*> struct_field(BsnStruct const&, std::string_view name, std::string_view label);
CoreResult<bool> bool_field(BsnStruct const&, std::string_view name);

} // namespace sc2::bsn

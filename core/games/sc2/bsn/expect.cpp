#include "core/games/sc2/bsn/expect.h"

namespace sc2::bsn {
namespace {

template <typename Kind>
CoreResult<Kind const*> expect(BsnValue const& value, std::string_view label, std::string_view kind_words)
{
    if (auto const* found = unwrapped(value).get_if<Kind>())
        return found;
    return fail(CoreError::Native, "{} is not {}", label, kind_words);
}

} // namespace

BsnValue const& unwrapped(BsnValue const& value)
{
    auto const* optional = value.get_if<BsnOptional>();
    return optional && optional->value ? unwrapped(*optional->value) : value;
}

CoreResult<Int128> expect_integer(BsnValue const& value, std::string_view label)
{
    return *TRY(expect<Int128>(value, label, "an integer"));
}

CoreResult<ByteView> expect_bytes(BsnValue const& value, std::string_view label)
{
    return ByteView(*TRY(expect<Bytes>(value, label, "bytes")));
}

CoreResult<BsnArray const*> expect_array(BsnValue const& value, std::string_view label)
{
    return expect<BsnArray>(value, label, "an array");
}

CoreResult<BsnChoice const*> expect_choice(BsnValue const& value, std::string_view label)
{
    return expect<BsnChoice>(value, label, "a choice");
}

CoreResult<BsnStruct const*> expect_struct(BsnValue const& value, std::string_view label)
{
    return expect<BsnStruct>(value, label, "a struct");
}

CoreResult<BsnValue const*> field(BsnStruct const& structure, std::string_view name)
{
    if (auto const* found = structure.field_named(name))
        return &found->value;
    return fail(CoreError::Native, "native struct is missing {}", name);
}

CoreResult<Int128> integer_field(BsnStruct const& structure, std::string_view name)
{
    return integer_field(structure, name, name);
}

CoreResult<Int128> integer_field(BsnStruct const& structure, std::string_view name, std::string_view label)
{
    return expect_integer(*TRY(field(structure, name)), label);
}

CoreResult<ByteView> bytes_field(BsnStruct const& structure, std::string_view name, std::string_view label)
{
    return expect_bytes(*TRY(field(structure, name)), label);
}

CoreResult<BsnArray const*> array_field(BsnStruct const& structure, std::string_view name, std::string_view label)
{
    return expect_array(*TRY(field(structure, name)), label);
}

CoreResult<BsnChoice const*> choice_field(BsnStruct const& structure, std::string_view name, std::string_view label)
{
    return expect_choice(*TRY(field(structure, name)), label);
}

CoreResult<BsnStruct const*> struct_field(BsnStruct const& structure, std::string_view name, std::string_view label)
{
    return expect_struct(*TRY(field(structure, name)), label);
}

CoreResult<bool> bool_field(BsnStruct const& structure, std::string_view name)
{
    auto const* found = structure.field_named(name);
    if (auto const* truth = found ? found->value.get_if<bool>() : nullptr)
        return *truth;
    return fail(CoreError::Native, "native struct field {} is not a bool", name);
}

} // namespace sc2::bsn

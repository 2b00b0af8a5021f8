#include "core/games/sc2/bsn/value.h"

#include "system/find.h"
#include "system/overloaded.h"
#include "system/strings.h"
#include "system/unicode.h"

namespace sc2 {

BsnBox::BsnBox() = default;
BsnBox::BsnBox(BsnValue value) : value_(std::make_unique<BsnValue>(std::move(value))) {}
BsnBox::BsnBox(BsnBox const& other) : value_(other ? std::make_unique<BsnValue>(*other) : nullptr) {}
BsnBox::BsnBox(BsnBox&&) noexcept = default;
BsnBox::~BsnBox() = default;

BsnBox& BsnBox::operator=(BsnBox other) noexcept
{
    value_.swap(other.value_);
    return *this;
}

bool BsnBox::operator==(BsnBox const& other) const
{
    return value_ && other ? *value_ == *other : value_ == other.value_;
}

BsnField const* BsnStruct::field_named(std::string_view name) const
{
    return first_with(fields, name, &BsnField::name);
}

bool BsnStruct::operator==(BsnStruct const&) const = default;
bool BsnValue::operator==(BsnValue const&) const = default;

} // namespace sc2

namespace sc2::bsn {
namespace {

std::string code_text(BsnFourCc fourcc)
{
    Bytes characters;
    append_big_endian(characters, fourcc.code);
    std::erase(characters, 0); // Short codes such as "S2" are padded with zero bytes.
    return unicode::repaired(as_text(characters));
}

} // namespace

BsnValue make_optional(BsnValue value)
{
    return {BsnOptional{BsnBox(std::move(value))}};
}

BsnValue make_choice(Int128 index, BsnValue value)
{
    return {BsnChoice{index, BsnBox(std::move(value))}};
}

std::string value_text(BsnValue const& value)
{
    return std::visit(
        Overloaded{
            [](BsnVoid) { return std::string("void"); },
            [](bool truth) { return std::string(truth ? "true" : "false"); },
            [](Int128 number) { return decimal_text(number); },
            [](BsnFourCc fourcc) { return code_text(fourcc); },
            [](float number) { return strings::float_text(number); },
            [](double number) { return strings::float_text(number); },
            [](Bytes const& bytes) { return fmt::format("{} bytes", bytes.size()); },
            [](std::string const& text) { return text; },
            [](BsnBitArray const& bits) { return fmt::format("{} bits", bits.bit_count); },
            [](BsnArray const& elements) { return fmt::format("{} items", elements.size()); },
            [](BsnOptional const& optional) { return optional.value ? value_text(*optional.value) : "none"; },
            [](BsnChoice const& choice) { return fmt::format("variant {}", choice.index); },
            [](BsnStruct const& structure) { return fmt::format("{} fields", structure.fields.size()); },
        },
        value.value);
}

} // namespace sc2::bsn

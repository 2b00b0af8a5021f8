/*
 * Answers questions about type kinds from one table that gives each kind its name and the parts a
 * description of it has. The enumerator serves as the row index, so the table and NativeTypeKind
 * must change together. The rest looks up members by name or value and turns four-character codes
 * into text.
 */
#include "core/games/sc2/metadata/type.h"

#include "system/find.h"
#include "system/unicode.h"

#include <algorithm>

namespace sc2 {
namespace {

// Single bits, so that a kind can combine them: a Choice has range | members, which is 5.
enum Part : unsigned { range = 1, element = 2, members = 4 };

struct KindFacts {
    std::string_view name;
    unsigned parts = 0;
};

/// In the order of `NativeTypeKind`.
constexpr KindFacts kind_facts[] = {
    {"Array", range | element},
    {"ByteString", range},
    {"BitArray", range},
    {"Blob", range},
    {"Bool"},
    {"Choice", range | members},
    {"Enum", range | members},
    {"FourCc"},
    {"Integer", range},
    {"Void"},
    {"Optional", element},
    {"Float32"},
    {"Float64"},
    {"Struct", members},
    {"String", range},
    {"Alias", element},
};

KindFacts const& facts_of(NativeTypeKind kind)
{
    return kind_facts[static_cast<std::size_t>(kind)];
}

} // namespace

std::string_view kind_name(NativeTypeKind kind)
{
    return facts_of(kind).name;
}

// The match is exact, including case. The position of the row found is the value of the
// enumerator.
std::optional<NativeTypeKind> kind_named(std::string_view name)
{
    auto const found = std::ranges::find(kind_facts, name, &KindFacts::name);
    if (found == std::end(kind_facts))
        return std::nullopt;
    return static_cast<NativeTypeKind>(found - kind_facts);
}

bool has_declared_range(NativeTypeKind kind)
{
    return (facts_of(kind).parts & Part::range) != 0;
}

bool has_element(NativeTypeKind kind)
{
    return (facts_of(kind).parts & Part::element) != 0;
}

bool has_members(NativeTypeKind kind)
{
    return (facts_of(kind).parts & Part::members) != 0;
}

std::string NativeMember::display_name() const
{
    return name ? *name : "#" + decimal_text(value);
}

// Unnamed members never match. Callers must check the result for null.
NativeMember const* NativeTypeDescription::member_named(std::string_view wanted) const
{
    return first_with(members, wanted, &NativeMember::name);
}

NativeMember const* NativeTypeDescription::member_valued(Int128 value) const
{
    return first_with(members, value, &NativeMember::value);
}

std::string fourcc_text(std::uint32_t code)
{
    Bytes bytes;
    append_big_endian(bytes, code);
    std::string text;
    // Each byte is encoded as a code point of its own, so bytes from 0x80 up become characters of
    // more than one byte.
    for (auto const byte : bytes) {
        if (byte != 0)
            text += unicode::encode(byte);
    }
    return text;
}

} // namespace sc2

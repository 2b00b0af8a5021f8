#include "core/games/sc2/metadata/type.h"

#include "system/unicode.h"

#include <algorithm>
#include <array>

namespace sc2 {
namespace {

constexpr std::array<std::string_view, 16> kind_names{
    "Array",   "ByteString", "BitArray", "Blob",    "Bool",    "Choice", "Enum",   "FourCc",
    "Integer", "Void",       "Optional", "Float32", "Float64", "Struct", "String", "Alias",
};

} // namespace

std::string_view kind_name(NativeTypeKind kind)
{
    return kind_names[static_cast<std::size_t>(kind)];
}

std::optional<NativeTypeKind> kind_named(std::string_view name)
{
    auto const found = std::ranges::find(kind_names, name);
    if (found == kind_names.end())
        return std::nullopt;
    return static_cast<NativeTypeKind>(found - kind_names.begin());
}

std::string NativeMember::display_name() const
{
    return name ? *name : "#" + decimal_text(value);
}

NativeMember const* NativeTypeDescription::member_named(std::string_view wanted) const
{
    auto const found = std::ranges::find_if(members, [&](NativeMember const& member) { return member.name == wanted; });
    return found == members.end() ? nullptr : &*found;
}

NativeMember const* NativeTypeDescription::member_valued(Int128 value) const
{
    auto const found = std::ranges::find(members, value, &NativeMember::value);
    return found == members.end() ? nullptr : &*found;
}

std::string fourcc_text(std::uint32_t code)
{
    Bytes bytes;
    append_big_endian(bytes, code);
    std::string text;
    for (auto const byte : bytes) {
        if (byte != 0)
            text += unicode::encode(byte);
    }
    return text;
}

} // namespace sc2

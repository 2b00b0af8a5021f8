#pragma once
#include "core/games/sc2/bsn/bits.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace sc2 {

using TypeId = std::uint32_t;

enum class NativeTypeKind : std::uint8_t {
    Array,
    ByteString,
    BitArray,
    Blob,
    Bool,
    Choice,
    Enum,
    FourCc,
    Integer,
    Void,
    Optional,
    Float32,
    Float64,
    Struct,
    String,
    Alias,
};

std::string_view kind_name(NativeTypeKind);
std::optional<NativeTypeKind> kind_named(std::string_view);

/// False for structs, whose range is derived from their members.
bool has_declared_range(NativeTypeKind);
bool has_element(NativeTypeKind);
bool has_members(NativeTypeKind);

/// A member of a struct, an alternative of a choice or a value of an enum.
struct NativeMember {
    /// The declared index, the tag or the value.
    Int128 value = 0;
    /// Unused for the values of an enum.
    TypeId type = 0;
    std::optional<std::string> name;

    /// The name, or "#" and the declared index.
    std::string display_name() const;

    bool operator==(NativeMember const&) const = default;
};

/// One type of the native schema.
struct NativeTypeDescription {
    TypeId id = 0;
    std::optional<std::string> name;
    NativeTypeKind kind = NativeTypeKind::Void;
    /// The range of the value, the tag, the length (in characters for a `String`) or the member indexes.
    std::optional<BsnRange> range;
    std::vector<NativeMember> members;
    /// The element of an array, the content of an optional, the target of an alias.
    std::optional<TypeId> element_type;
    /// Whether the members' values cover the whole range in ascending order, or the length is fixed.
    bool dense = false;
    /// The members aren't sent in their declared order.
    bool obfuscated = false;
    /// The schema doesn't know the members of this struct, so it can be neither read nor written.
    bool members_unknown = false;

    std::string_view display_name() const { return name ? std::string_view(*name) : "unnamed"; }
    NativeMember const* member_named(std::string_view) const;
    NativeMember const* member_valued(Int128) const;

    bool operator==(NativeTypeDescription const&) const = default;
};

/// The characters of a four-character code, without its zero bytes.
std::string fourcc_text(std::uint32_t);

} // namespace sc2

#pragma once
#include "core/games/sc2/metadata/metadata.h"

#include <cstdint>
#include <optional>
#include <string_view>

namespace sc2 {

/// A member of a struct, looked up once in advance, so that reading the member doesn't search the schema.
struct KnownMember {
    TypeId type = 0;
    /// The width of the member if it is an unsigned number starting at zero, or an empty struct.
    std::optional<std::uint64_t> plain_bits;
    std::uint64_t largest = 0;

    static CoreResult<KnownMember> find(NativeMetadata const&, TypeId structure, std::string_view name);
};

/// The members of a chat line, which is the most frequent record.
struct ChatLineMembers {
    KnownMember message;
    KnownMember member_handle;
    KnownMember channel_index;

    static CoreResult<ChatLineMembers> find(NativeMetadata const&);
};

} // namespace sc2

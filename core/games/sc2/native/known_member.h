#pragma once
#include "core/games/sc2/metadata/metadata.h"

#include <cstdint>
#include <optional>
#include <string_view>

namespace sc2 {

/// A member of a struct, looked up once so that reading it costs no search of the schema.
struct KnownMember {
    TypeId type = 0;
    /// Set if the member is no more than so many bits: a number that counts from zero, or an empty struct.
    std::optional<std::uint64_t> plain_bits;
    std::uint64_t largest = 0;

    static CoreResult<KnownMember> find(NativeMetadata const&, TypeId structure, std::string_view name);
};

/// What the schema has to say about the record that comes most often.
struct ChatLineMembers {
    KnownMember message;
    KnownMember member_handle;
    KnownMember channel_index;

    static CoreResult<ChatLineMembers> find(NativeMetadata const&);
};

} // namespace sc2

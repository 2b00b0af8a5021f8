#pragma once
#include "system/bytes.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace sc2 {

/// Who may set a presence field, and how long it lasts.
struct PresenceFieldFlags {
    static constexpr std::uint8_t writable = 1 << 0;
    static constexpr std::uint8_t ephemeral = 1 << 1;
    static constexpr std::uint8_t server_only = 1 << 2;
    static constexpr std::uint8_t client_only = 1 << 3;

    std::uint8_t bits = 0;

    bool operator==(PresenceFieldFlags const&) const = default;
};

struct PresenceField {
    std::uint32_t handle = 0;
    /// The type of the field's values.
    std::uint8_t identifier = 0;
    PresenceFieldFlags flags;
    /// If absent, each update contains the size.
    std::optional<std::uint16_t> fixed_size;

    bool operator==(PresenceField const&) const = default;
};

/// Announces the fields that presence updates may carry.
struct PresenceFields {
    std::vector<PresenceField> entries;

    bool operator==(PresenceFields const&) const = default;
};

/// A change in one person's presence.
struct PresenceUpdate {
    std::uint32_t local_presence_id = 0;
    std::uint32_t master_presence_id = 0;
    /// The values of `handles`, back to back.
    Bytes field_data;
    std::vector<std::uint32_t> cleared_handles;
    std::vector<std::uint32_t> handles;
    std::vector<std::uint16_t> variable_sizes;
    bool online = false;

    bool operator==(PresenceUpdate const&) const = default;
};

} // namespace sc2

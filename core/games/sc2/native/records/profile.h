#pragma once
#include "core/games/sc2/bsn/value.h"
#include "core/games/sc2/toon.h"
#include "system/bytes.h"

#include <cstdint>
#include <optional>
#include <variant>

namespace sc2 {

/// The answer to a lookup of a character by name.
struct ToonNameResolved {
    ToonFullName name;
    std::uint16_t result = 0;
    std::optional<ToonHandle> handle;

    bool operator==(ToonNameResolved const&) const = default;
};

/// One step of reading a profile.
struct ProfileReadResult {
    // The first alternative, `Start`, has no member initialisers. With them, `value` would have no default constructor.
    struct Start {
        std::uint32_t packet_count;
        Int128 record_type;
        bool operator==(Start const&) const = default;
    };
    struct Block {
        Bytes bytes;
        bool operator==(Block const&) const = default;
    };
    struct Failure {
        std::uint16_t code = 0;
        bool operator==(Failure const&) const = default;
    };
    struct Cache {
        bool operator==(Cache const&) const = default;
    };

    std::variant<Start, Block, Failure, Cache> value;

    bool operator==(ProfileReadResult const&) const = default;
};

struct ProfileReadResponse {
    std::uint32_t request_id = 0;
    ProfileReadResult result;

    bool operator==(ProfileReadResponse const&) const = default;
};

/// The address of a player's profile, or an error code.
struct ProfileAddressQueryResponse {
    std::uint32_t request_id = 0;
    std::optional<ProfileAddress> address;
    std::optional<std::uint32_t> error;

    bool operator==(ProfileAddressQueryResponse const&) const = default;
};

} // namespace sc2

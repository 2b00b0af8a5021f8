#pragma once
#include "core/games/sc2/bsn/value.h"
#include "system/bytes.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace sc2 {

/// The body of a record without a type of its own, decoded by the schema.
struct Reflected {
    BsnValue value;

    bool operator==(Reflected const&) const = default;
};

/// The answer to a command. Its routing header has no service.
struct CommandResponse {
    std::uint8_t command_id = 0;
    /// A Battle.net error code.
    std::uint16_t result = 0;

    bool operator==(CommandResponse const&) const = default;
};

/// A message that the service relays.
struct ConnectionMessageFrame {
    Int128 frame_type = 0;
    std::vector<BsnStruct> headers;
    Bytes payload;

    bool operator==(ConnectionMessageFrame const&) const = default;
};

/// Names a document of the depot.
using ContentHandle = std::array<std::uint8_t, 40>;

struct CacheStreamItem {
    std::int32_t publication_time = 0;
    ContentHandle content_handle = {};

    bool operator==(CacheStreamItem const&) const = default;
};

/// A page of the documents published under one name.
struct CacheStreamItems {
    std::vector<CacheStreamItem> items;
    std::uint16_t offset = 0;
    std::uint16_t total_items = 0;
    std::uint32_t token = 0;

    bool operator==(CacheStreamItems const&) const = default;
};

/// Summary of a record of which the client only counts the items.
struct StartupSummary {
    static constexpr std::string_view toon_welcome = "toon-welcome";
    static constexpr std::string_view profile_settings = "profile-settings";
    static constexpr std::string_view game_site_info = "game-site-info";
    static constexpr std::string_view current_season = "current-season";
    /// For this kind, `item_count` is the error code.
    static constexpr std::string_view current_season_error = "current-season-error";
    static constexpr std::string_view club_settings = "club-settings";
    static constexpr std::string_view toon_blocks = "toon-blocks";

    /// One of the constants above.
    std::string_view kind;
    std::uint64_t item_count = 0;
    std::optional<bool> complete;

    bool operator==(StartupSummary const&) const = default;
};

} // namespace sc2

#pragma once
#include "system/bytes.h"

#include <compare>
#include <cstdint>
#include <map>
#include <optional>
#include <vector>

namespace sc2 {

/// A server that hosts lobbies: its label, and its start time in seconds since 1970.
struct GameServer {
    std::uint32_t label = 0;
    std::uint32_t epoch = 0;

    auto operator<=>(GameServer const&) const = default;
};

/// A lobby that somebody advertises in their presence.
struct GameInfo {
    std::uint32_t label = 0;
    std::uint32_t epoch = 0;
    std::uint32_t advert = 0;

    GameServer server() const { return {label, epoch}; }

    bool operator==(GameInfo const&) const = default;
};

/// How many people advertise each server. Counts only fields with a single possible value.
using GameInfoCounts = std::map<GameServer, std::uint64_t>;

/// Reads label, epoch and advert from the end of a game-info field. The number of padding bits after them is unknown.
class FlaggedWordCursor {
public:
    explicit FlaggedWordCursor(ByteView bytes) : bytes_(bytes) {}

    /// Returns the next possible value. Each call assumes more padding bits than the one before.
    std::optional<GameInfo> next();

private:
    ByteView bytes_;
    std::uint64_t next_padding_ = 0;
};

} // namespace sc2

namespace sc2::presence {

/// All possible values of a game-info field, the one with the fewest padding bits first. Most fields have just one.
std::vector<GameInfo> game_info_candidates(ByteView field);

/// The field's only possible value, or the one whose server most people advertise.
std::optional<GameInfo> resolve_game_info(ByteView field, GameInfoCounts const&);

} // namespace sc2::presence

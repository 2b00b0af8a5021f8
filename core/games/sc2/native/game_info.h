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

/// How many people advertise each server. Counts only fields that can be read in a single way.
using GameInfoCounts = std::map<GameServer, std::uint64_t>;

/// Reads label, epoch and advert from the end of a game-info field. The number of padding bits after them is unknown.
class FlaggedWordCursor {
public:
    explicit FlaggedWordCursor(ByteView bytes) : bytes_(bytes) {}

    /// Returns the next possible value, by rising padding.
    std::optional<GameInfo> next();

private:
    ByteView bytes_;
    std::uint64_t next_padding_ = 0;
};

} // namespace sc2

namespace sc2::presence {

/// Every way to read a game-info field, by rising padding. Most fields have one.
std::vector<GameInfo> game_info_candidates(ByteView field);

/// The only way to read the field, or the one whose server most people advertise.
std::optional<GameInfo> resolve_game_info(ByteView field, GameInfoCounts const&);

} // namespace sc2::presence

#pragma once
#include "system/bytes.h"

#include <compare>
#include <cstdint>
#include <map>
#include <optional>
#include <vector>

namespace sc2 {

/// A server that hosts lobbies: its label, and its start in seconds since 1970.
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

/// How many people name each server beyond doubt.
using GameInfoCounts = std::map<GameServer, std::uint64_t>;

/// Finds the three words at the end of a field that doesn't say how many bits of padding follow them.
class FlaggedWordCursor {
public:
    explicit FlaggedWordCursor(ByteView bytes) : bytes_(bytes) {}

    /// The reading for the next amount of padding that gives one.
    std::optional<GameInfo> next();

private:
    ByteView bytes_;
    std::uint64_t next_padding_ = 0;
};

} // namespace sc2

namespace sc2::presence {

/// Every way to read a game-info field, by rising padding. Most fields have one.
std::vector<GameInfo> game_info_candidates(ByteView field);

/// The field's only reading, or the one whose server most others name.
std::optional<GameInfo> resolve_game_info(ByteView field, GameInfoCounts const&);

} // namespace sc2::presence

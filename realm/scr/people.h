#pragma once
#include "realm/cast.h"

#include <optional>
#include <string>
#include <vector>

namespace realm {

class ClassicLink;
struct ScrRoom;

/// A resident or a visitor.
struct ScrPlayer {
    /// Unique, ignoring case.
    std::string name;
    std::uint32_t account_id = 0;
    std::string battle_tag = {};
    Mood mood = Mood::Available;
    /// Whether the player is a friend of every visitor.
    bool is_friend = false;
    /// The picture's file name, sent only on request.
    std::optional<std::string> avatar_id = {};

    /// The player's current channel, if any. A player can be in only one.
    ScrRoom* room = nullptr;
    /// Set only while the player is a connected visitor.
    ClassicLink* link = nullptr;
};

/// A chat channel.
struct ScrRoom {
    std::uint32_t id = 0;
    std::string name;
    bool is_public = false;
    std::vector<ScrPlayer*> members = {};
    ScrPlayer const* channel_operator = nullptr;
};

} // namespace realm

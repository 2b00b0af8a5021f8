#pragma once
#include "realm/cast.h"

#include <optional>
#include <string>
#include <vector>

namespace realm {

class ClassicLink;
struct ScrRoom;

/// A resident, or somebody who has signed in.
struct ScrPlayer {
    /// No two have the same, whatever the capitals.
    std::string name;
    std::uint32_t account_id = 0;
    std::string battle_tag = {};
    Mood mood = Mood::Available;
    /// Of every visitor.
    bool is_friend = false;
    /// A picture's file name, told to those who ask.
    std::optional<std::string> avatar_id = {};

    /// Nobody is in two.
    ScrRoom* room = nullptr;
    /// While a visitor is connected.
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

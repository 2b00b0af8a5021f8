#pragma once
#include "realm/cast.h"

#include <algorithm>
#include <vector>

namespace realm {

class ClassicLink;

/// A resident or a visitor.
struct Wc3Player {
    std::uint64_t account_id = 0;
    /// The name that rosters show.
    std::string battle_tag;
    std::string avatar_id;
    std::string clan_tag;
    Mood mood = Mood::Available;
    /// Whether the player is a friend of every visitor.
    bool is_friend = false;
    /// Set only while the player is a connected visitor.
    ClassicLink* link = nullptr;

    bool is_online() const { return mood != Mood::Offline; }
};

struct Wc3Channel {
    /// Identifies the channel in every message after the join.
    std::string id;
    std::string name;
    std::vector<Wc3Player*> members = {};

    bool holds(Wc3Player const& player) const { return std::ranges::find(members, &player) != members.end(); }
};

/// The only clan with a roster. Its members are all players with its tag, including every visitor.
struct Wc3Clan {
    std::uint64_t id = 0;
    std::string tag;
    std::string name;
    std::string message_of_the_day;
    std::string description;
    std::uint64_t chieftain = 0;
};

} // namespace realm

#pragma once
#include "realm/cast.h"

#include <algorithm>
#include <vector>

namespace realm {

class ClassicLink;

/// A resident, or somebody who has signed in.
struct Wc3Player {
    std::uint64_t account_id = 0;
    /// What rosters call the player.
    std::string battle_tag;
    std::string avatar_id;
    std::string clan_tag;
    Mood mood = Mood::Available;
    /// Of every visitor.
    bool is_friend = false;
    /// A visitor's, while they are there.
    ClassicLink* link = nullptr;

    bool is_online() const { return mood != Mood::Offline; }
};

struct Wc3Channel {
    /// Only this names the channel on the wire, once it is joined.
    std::string id;
    std::string name;
    std::vector<Wc3Player*> members = {};

    bool holds(Wc3Player const& player) const { return std::ranges::find(members, &player) != members.end(); }
};

/// The one clan that is more than a tag. Whoever wears its tag is a member, and every visitor does.
struct Wc3Clan {
    std::uint64_t id = 0;
    std::string tag;
    std::string name;
    std::string message_of_the_day;
    std::string description;
    std::uint64_t chieftain = 0;
};

} // namespace realm

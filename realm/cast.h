#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace realm {

enum class Residents {
    None,   ///< An empty world.
    Quiet,  ///< The cast sits in its channels and does only what a script says.
    Lively, ///< They talk, come and go, answer and invite.
};

/// What a resident is to every visitor.
enum class Relation { Stranger, AccountFriend, CharacterFriend, Blocked };

enum class Mood { Available, InGame, Away, Busy, Offline };

/// Somebody who lives in the realm, and is the same person in each of its games.
struct Resident {
    std::string_view name;
    std::string_view clan_tag = {};
    /// When the realm starts.
    Mood mood = Mood::Available;
    Relation relation = Relation::Stranger;
    /// What visitors have noted about this friend.
    std::string_view note = {};

    /// Of one of the `cast()`.
    std::uint32_t account_id() const;
    std::string battle_tag() const;
};

/// Among the account's friends are Kestrel, who is available, and Halcyon, who is offline; Brick is a stranger.
std::span<Resident const> cast();

/// The name must be one of the cast's.
Resident const& resident_named(std::string_view);

} // namespace realm

#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace realm {

enum class Residents {
    None,   ///< An empty world.
    Quiet,  ///< Residents stay in their channels and act only when a test tells them to.
    Lively, ///< Residents talk, come and go, answer and invite.
};

/// The relation of a resident to every visitor.
enum class Relation { Stranger, AccountFriend, CharacterFriend, Blocked };

enum class Mood { Available, InGame, Away, Busy, Offline };

/// A simulated player. All three games have the same residents.
struct Resident {
    std::string_view name;
    std::string_view clan_tag = {};
    /// The mood with which the resident starts.
    Mood mood = Mood::Available;
    Relation relation = Relation::Stranger;
    /// The visitors' note about this friend.
    std::string_view note = {};

    /// Only for the residents in `cast()`.
    std::uint32_t account_id() const;
    std::string battle_tag() const;
};

/// All residents. Tests rely on Kestrel (an available friend), Halcyon (an offline friend) and Brick (a stranger).
std::span<Resident const> cast();

/// The name must belong to a resident.
Resident const& resident_named(std::string_view);

} // namespace realm

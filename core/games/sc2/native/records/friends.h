#pragma once
#include "core/games/sc2/toon.h"

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

namespace sc2 {

/// A friend is a whole account or a single character.
struct FriendIdentity {
    struct Account {
        std::uint32_t id;
        auto operator<=>(Account const&) const = default;
    };
    /// Ordered by program first, unlike a `ToonHandle`.
    struct Character {
        std::uint32_t program_id = 0;
        std::uint32_t region = 0;
        std::uint32_t realm = 0;
        std::uint64_t id = 0;
        auto operator<=>(Character const&) const = default;
    };

    std::variant<Account, Character> value;

    auto operator<=>(FriendIdentity const&) const = default;
};

struct FriendEntry {
    FriendIdentity identity;
    std::optional<std::string> display_name;
    std::optional<std::string> full_name;
    std::optional<std::string> note;
    std::optional<ProfileAddress> profile;
    /// Not part of this record on the wire, but taken from a `FriendToon`.
    std::optional<ToonFullName> toon_name;

    bool operator==(FriendEntry const&) const = default;
};

enum class FriendUpdateOperation { Add, Remove, Modify };

struct FriendUpdate {
    FriendUpdateOperation operation = FriendUpdateOperation::Add;
    FriendEntry entry;

    bool operator==(FriendUpdate const&) const = default;
};

/// A page of the friends list, or later changes to it.
struct FriendsPage {
    std::vector<FriendUpdate> updates;
    std::optional<bool> complete;

    bool operator==(FriendsPage const&) const = default;
};

struct FriendToon {
    std::uint32_t account_id = 0;
    std::uint32_t program_id = 0;
    std::optional<ProfileAddress> profile;
    ToonFullName toon_name;

    bool operator==(FriendToon const&) const = default;
};

/// A page of the characters of friends' accounts.
struct FriendToonPage {
    std::vector<FriendToon> entries;
    bool complete = false;

    bool operator==(FriendToonPage const&) const = default;
};

struct AccountBlockEntry {
    std::uint32_t account_id = 0;
    std::optional<std::string> nickname;
    std::optional<std::string> full_name;
    std::uint32_t role = 0;

    bool operator==(AccountBlockEntry const&) const = default;
};

/// A page of the accounts that the user has blocked.
struct AccountBlockPage {
    std::vector<AccountBlockEntry> entries;
    std::optional<bool> complete;

    bool operator==(AccountBlockPage const&) const = default;
};

} // namespace sc2

#pragma once

#include "core/games/sc2/chat/events.h"
#include "core/games/sc2/native/records/friends.h"

#include <map>

namespace sc2 {
class PresenceStore;
}

namespace sc2::chat {

class Portraits;

using Friends = std::map<FriendIdentity, FriendEntry>;

/// What an update leaves out stays as it was.
void apply_friend_updates(Friends&, FriendsPage const&);

/// Takes up the StarCraft II characters of befriended accounts.
void apply_friend_toons(Friends&, FriendToonPage const&);

FriendEntry const* friend_with_account(Friends const&, std::uint32_t account_id);

/// The first friend whom a user could mean by `name`: it may lack the "#1234" or the surname, in any case.
FriendEntry const* friend_named(Friends const&, std::string_view name);

/// A friend has either an account id or a character.
std::optional<std::uint32_t> account_of(FriendEntry const&);
std::optional<ToonHandle> toon_of(FriendEntry const&);

std::optional<std::uint32_t> friend_presence_id(FriendEntry const&, PresenceStore const&);

/// Entries that share a name, such as an account and its character, appear as one.
FriendsSnapshot friends_snapshot(Friends const&, PresenceStore const&, Portraits const&);

/// What the friends list calls them. Those without a name are not listed.
std::string listed_name(FriendEntry const&);

} // namespace sc2::chat

#pragma once

#include "core/games/sc2/bsn/value.h"
#include "core/games/sc2/chat/events.h"
#include "core/games/sc2/native/records/friends.h"

#include <map>

namespace sc2 {
class PresenceStore;
}

namespace sc2::chat {

class Portraits;

/// The program of the characters that count here.
constexpr auto starcraft_2 = bsn::fourcc("S2");

using Friends = std::map<FriendIdentity, FriendEntry>;

/// What an update leaves out stays as it was.
void apply_friend_updates(Friends&, FriendsPage const&);

/// Takes up the StarCraft II characters of befriended accounts.
void apply_friend_toons(Friends&, FriendToonPage const&);

/// Null unless the target names a friend's account or character.
FriendEntry const* find_friend(Friends const&, WhisperTarget const&);

/// Whether a user could mean this friend by `name`: it may lack the "#1234" or the surname, in any case.
bool could_mean(std::string_view name, FriendEntry const&);

/// A friend has either an account id or a character.
std::optional<std::uint32_t> account_of(FriendEntry const&);
std::optional<ToonHandle> toon_of(FriendEntry const&);

/// By which everybody knows this friend: that of the entry under which the list shows them.
WhisperTarget identity_of(FriendEntry const&, Friends const&);

std::optional<std::uint32_t> friend_presence_id(FriendEntry const&, PresenceStore const&);

/// An account and its character appear as one if they share their name and their profile.
FriendsSnapshot friends_snapshot(Friends const&, PresenceStore const&, Portraits const&);

/// What the friends list calls them. Those without a name are not listed.
std::string listed_name(FriendEntry const&);

} // namespace sc2::chat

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

/// The program id of StarCraft II characters.
constexpr auto starcraft_2 = bsn::fourcc("S2");

using Friends = std::map<FriendIdentity, FriendEntry>;

/// Fields that are missing in an update keep their values.
void apply_friend_updates(Friends&, FriendsPage const&);

/// Adds the names and profiles of the friends' StarCraft II characters.
void apply_friend_toons(Friends&, FriendToonPage const&);

/// Null unless the target names a friend's account or character.
FriendEntry const* find_friend(Friends const&, WhisperTarget const&);

/// Whether a user could mean this friend by `name`. The "#1234" or the surname may be missing, and case is ignored.
bool could_mean(std::string_view name, FriendEntry const&);

/// A friend has either an account id or a character.
std::optional<std::uint32_t> account_of(FriendEntry const&);
std::optional<ToonHandle> toon_of(FriendEntry const&);

/// The account or character that identifies this friend in the friends list, where an account and its character may be
/// one entry.
WhisperTarget identity_of(FriendEntry const&, Friends const&);

std::optional<std::uint32_t> friend_presence_id(FriendEntry const&, PresenceStore const&);

/// An account and its character are merged into one entry if they have the same name and profile.
FriendsSnapshot friends_snapshot(Friends const&, PresenceStore const&, Portraits const&);

/// The friend's name in the friends list. Friends without a name are not listed.
std::string listed_name(FriendEntry const&);

} // namespace sc2::chat

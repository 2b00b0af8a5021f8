#pragma once

#include "core/games/sc2/native/records/friends.h"
#include "core/games/sc2/native/records/presence.h"
#include "realm/sc2/person.h"

// How a person appears in the service's records.

namespace realm {

/// The fields that `presence_of` uses.
sc2::PresenceFields presence_fields();

/// A person's complete presence, which replaces all earlier updates.
sc2::PresenceUpdate presence_of(Person const&);

sc2::FriendEntry friend_entry_of(Person const&);

/// The part of a profile that names the portrait.
Bytes profile_block_of(Person const&);

} // namespace realm

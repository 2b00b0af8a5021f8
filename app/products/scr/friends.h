#pragma once

#include "app/state/client_view.h"

namespace app {

/// Replaces the entries of the friends panel.
void set_social_friends(OmbrivantelView&, std::vector<scr::ScrFriend> const&);

/// Gives friends the avatars that they have in the channel, since the friends list has none. Others get the default.
void refresh_friend_avatars(OmbrivantelView&);

/// Updates the portraits of the friends panel's entries. Called for each frame of the panel, since a picture from a web
/// address is fetched only while frames request it.
void show_friend_avatars(OmbrivantelView&);

} // namespace app

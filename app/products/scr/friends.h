#pragma once

#include "app/state/client_view.h"

namespace app {

/// Makes them the entries of the friends panel.
void set_social_friends(OmbrivantelView&, std::vector<scr::ScrFriend> const&);

/// The friend whose character, of this name, is in the channel.
SocialEntry const* friend_playing(OmbrivantelView const&, std::string_view character);

/// Only a channel tells of avatars: a friend has the one that it shows for that person, or else the default.
void refresh_friend_avatars(OmbrivantelView&);

/// Gives the entries their portraits. Comes with each frame of the friends panel: a picture from an address is fetched
/// only for as long as it is asked for.
void show_friend_avatars(OmbrivantelView&);

} // namespace app

#pragma once

#include "app/state/client_view.h"

namespace app {

/// The asset for an avatar id, or else the default portrait. An id comes from another user, so it becomes part of a
/// path only if the client has that portrait.
std::string wc3_portrait_path(std::optional<std::string> const& avatar_id);

/// The user's portrait in a channel, or else the default portrait.
std::string account_portrait_path(OmbrivantelView const&);

/// Gives friends the portraits that they have in open tabs, since the friends list has none. Others get the default.
void refresh_friend_portraits(OmbrivantelView&);

} // namespace app

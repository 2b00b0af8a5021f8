#pragma once

#include "app/state/client_view.h"

namespace app {

/// The asset of an avatar id, or the default's. A member chooses the id, so only those that we have become a path.
std::string wc3_portrait_path(std::optional<std::string> const& avatar_id);

/// The user's, as a channel shows it, or else the default.
std::string account_portrait_path(OmbrivantelView const&);

/// Only channels tell of portraits: a friend has the one that an open tab shows for the account, or else the default.
void refresh_friend_portraits(OmbrivantelView&);

} // namespace app

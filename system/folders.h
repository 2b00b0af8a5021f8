#pragma once

#include "system/environment.h"
#include "system/path.h"

#include <optional>

/// Where the program's files are. Nothing here makes a folder.
namespace folders {

/// "Ombrivantel" in `APPDATA`, or else in the user's XDG data folder. Nothing when neither is known.
std::optional<Path> user_data(Environment const&);

/// The user's own folder for sockets, which lasts as long as the login; the data folder where there is none.
std::optional<Path> user_runtime(Environment const&);

/// Where the sign-in window keeps its cookies and caches.
std::optional<Path> browsing_data(Environment const&);

/// The folder of all programs for what can be fetched again: `LOCALAPPDATA`, or else the user's XDG cache folder.
std::optional<Path> user_cache(Environment const&);

/// The running program's file.
Path executable();

/// "resources" beside the running program.
Path resources();

} // namespace folders

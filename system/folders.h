#pragma once

#include "system/environment.h"
#include "system/path.h"

#include <optional>

/// Paths of the program's files. No function here creates a folder.
namespace folders {

/// "Ombrivantel" in `APPDATA`, or else in the user's XDG data folder. Nothing when neither is known.
std::optional<Path> user_data(Environment const&);

/// The user's folder for sockets, which exists until the user logs out, or else the folder of `user_data`.
std::optional<Path> user_runtime(Environment const&);

/// Where the sign-in window keeps its cookies and caches.
std::optional<Path> browsing_data(Environment const&);

/// The cache folder that all programs share: `LOCALAPPDATA`, or else the user's XDG cache folder.
std::optional<Path> user_cache(Environment const&);

/// The running program's file.
Path executable();

/// "resources" beside the running program.
Path resources();

} // namespace folders

#pragma once

#include "realm/premises.h"

namespace realm {

/// In the realm's folder: what `scripts/release` has to write into, and the key that it has to sign with.
inline constexpr auto releases_folder = "releases";
inline constexpr auto release_key_file = "release.key";

/// Serves the files of that folder, and names their feed and the key's public half in the profile.
/// While the folder has no feed, there is one that offers nothing newer.
Result<net::Server> serve_releases(Premises&);

} // namespace realm

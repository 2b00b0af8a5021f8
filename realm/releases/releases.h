#pragma once

#include "realm/premises.h"

namespace realm {

/// Names in the realm's folder: the folder that `scripts/release` must write to, and the key that it must sign with.
inline constexpr auto releases_folder = "releases";
inline constexpr auto release_key_file = "release.key";

/// Serves the files in `releases_folder`, and writes the feed's address and the public key into the profile. If the
/// folder has no feed, clients get one that offers nothing newer.
Result<net::Server> serve_releases(Premises&);

} // namespace realm

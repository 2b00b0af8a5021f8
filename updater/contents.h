#pragma once

#include "updater/error.h"
#include "updater/platform.h"

namespace updater {

/// The first folder of an unpacked update that holds the client, which may lie up to three folders down.
UpdateResult<Path> find_application_dir(Path const& unpacked, UpdatePlatform);

/// Client, launcher and agent must be there. They, and every other file that can be run, must have the holder of the
/// key's signature beside them, under their name and ".sig".
UpdateResult<> check_update_contents(Path const& application_dir, UpdatePlatform, std::string_view public_key);

} // namespace updater

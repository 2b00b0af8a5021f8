#pragma once

#include "updater/error.h"
#include "updater/platform.h"

namespace updater {

/// Returns the first folder of an unpacked update that holds the client's program, searching at most three folders
/// deep.
UpdateResult<Path> find_application_dir(Path const& unpacked, UpdatePlatform);

/// Requires the client, the launcher and the update agent. These and all other executable files need a valid signature
/// in a file beside them, whose name adds ".sig".
UpdateResult<> check_update_contents(Path const& application_dir, UpdatePlatform, std::string_view public_key);

} // namespace updater

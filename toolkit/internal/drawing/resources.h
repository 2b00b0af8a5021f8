#pragma once

#include "system/path.h"
#include "system/result.h"

namespace toolkit {

/// Where an existing asset lies, with all links followed. Refuses a path that leads out of the resources folder.
Result<Path> asset_path(std::string_view);

} // namespace toolkit

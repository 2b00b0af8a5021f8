#pragma once

#include "system/strict_json.h"
#include "updater/error.h"

// The plan and the manifest are each read and written by one layout.

namespace updater {

/// What errors call a member that holds a path.
inline constexpr std::string_view path_string = "path string";

UpdateResult<> read_record(Path const& file, strict_json::Record const&);

/// Compact, in the layout's order, with null for what is absent.
UpdateResult<std::string> record_to_json(strict_json::Record const&);

} // namespace updater

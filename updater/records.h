#pragma once

#include "system/strict_json.h"
#include "updater/error.h"

// Reads and writes JSON files. The install plan and the manifest each have one `Record` for both directions.

namespace updater {

/// The type of a member that holds a path, as JSON errors name it.
inline constexpr std::string_view path_string = "path string";

UpdateResult<> read_record(Path const& file, strict_json::Record const&);

/// Compact JSON in the record's order, with null for missing values.
UpdateResult<std::string> record_to_json(strict_json::Record const&);

} // namespace updater

#pragma once

#include "updater/error.h"

namespace updater {

// The folders in the cache directory.
inline constexpr std::string_view downloads_folder = "Downloads";
inline constexpr std::string_view staging_folder = "Staging";
inline constexpr std::string_view sessions_folder = "Sessions";

/// With all that are missing above it.
UpdateResult<> make_folder(Path const&);

/// A version from the feed as one name in a folder: all but ASCII letters, digits and "-._" becomes "_".
/// Dots alone are refused.
UpdateResult<std::string> file_name_for(std::string_view version);

/// 24 digits.
std::string random_hex_id();

/// Removes the folder with all in it, but only if it lies below `cache_directory`. What can't be removed stays.
void remove_staging_folder(Path const& folder, Path const& cache_directory);

} // namespace updater

#pragma once

#include "updater/error.h"

namespace updater {

// The folders in the updater's cache directory.
inline constexpr std::string_view downloads_folder = "Downloads";
inline constexpr std::string_view staging_folder = "Staging";
inline constexpr std::string_view sessions_folder = "Sessions";

/// Also creates missing parent folders.
UpdateResult<> make_folder(Path const&);

/// Turns a version from the feed into a file name: everything but ASCII letters, digits and "-._" becomes "_". Refuses
/// names that consist of dots.
UpdateResult<std::string> file_name_for(std::string_view version);

/// 24 random hexadecimal digits.
std::string random_hex_id();

/// Removes the folder and its contents, but only if the folder lies below `cache_directory`. Ignores errors.
void remove_staging_folder(Path const& folder, Path const& cache_directory);

} // namespace updater

#pragma once

#include "updater/error.h"

#include <optional>

// An installation is a root with the launcher, the agent, this manifest, and one folder for each version.

namespace updater {

inline constexpr std::string_view manifest_file = "current.json";
inline constexpr std::string_view versions_folder = "versions";

/// Which client the launcher starts. The paths count from the root.
struct CurrentVersion {
    static constexpr std::uint32_t known_schema = 1;

    std::uint32_t schema = known_schema;
    std::string executable;
    std::optional<std::string> previous_executable; ///< For when the other can't be started.
};

/// Its paths are yet to be validated.
UpdateResult<CurrentVersion> read_manifest(Path const& root);

/// A crash leaves the old manifest or the new.
UpdateResult<> write_manifest(CurrentVersion, Path const& root);

/// The file that a path from the manifest names, if that is a program's below the root and not the launcher itself.
UpdateResult<Path> validate_executable_path(std::string_view, Path const& launcher);

} // namespace updater

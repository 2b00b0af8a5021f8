#pragma once

#include "updater/error.h"

#include <optional>

// An installation is a root folder with the launcher, the update agent, the manifest and one folder for each version.

namespace updater {

inline constexpr std::string_view manifest_file = "current.json";
inline constexpr std::string_view versions_folder = "versions";

/// The manifest: which client the launcher starts. Paths are relative to the root folder.
struct CurrentVersion {
    static constexpr std::uint32_t known_schema = 1;

    std::uint32_t schema = known_schema;
    std::string executable;
    std::optional<std::string> previous_executable; ///< Started if `executable` can't be started.
};

/// Callers must check the paths with `validate_executable_path`.
UpdateResult<CurrentVersion> read_manifest(Path const& root);

/// Replaces the manifest atomically: after a crash, either the old or the new one is there.
UpdateResult<> write_manifest(CurrentVersion, Path const& root);

/// Resolves a path from the manifest. Accepts only a program below the launcher's folder, and never the launcher
/// itself.
UpdateResult<Path> validate_executable_path(std::string_view, Path const& launcher);

} // namespace updater

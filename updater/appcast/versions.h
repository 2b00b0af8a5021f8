#pragma once

#include <string>
#include <string_view>

namespace updater {

/// -1, 0 or 1. Runs of digits compare as numbers of any length, runs of letters as words without case; all else only
/// separates them, and zeros at the end count for nothing.
int compare_versions(std::string_view a, std::string_view b);

/// The patch number of a semantic version: "37" for "0.1.37". Any other text is its own build.
std::string build_of(std::string_view version);

} // namespace updater

#pragma once

#include <string>
#include <string_view>

namespace updater {

/// Returns -1, 0 or 1. Runs of digits compare as numbers of any length, runs of letters as words, ignoring case. All
/// other characters only separate runs. Trailing zeros don't count: "1.0" equals "1".
int compare_versions(std::string_view a, std::string_view b);

/// The patch number of a semantic version: "37" for "0.1.37". Other texts are returned unchanged.
std::string build_of(std::string_view version);

} // namespace updater

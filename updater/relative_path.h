#pragma once

#include <optional>
#include <string_view>
#include <vector>

namespace updater {

/// Splits a path from an archive or a manifest at "/" and "\", leaving out empty components and ".". Returns nothing if
/// the path contains NUL, or starts with what any operating system takes for a root, a drive or a share.
std::optional<std::vector<std::string_view>> relative_components(std::string_view path);

} // namespace updater

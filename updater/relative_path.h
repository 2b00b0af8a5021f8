#pragma once

#include <optional>
#include <string_view>
#include <vector>

namespace updater {

/// The pieces between the separators, "/" or "\", of a path from an archive or a manifest, without empty ones and
/// ".". Nothing for a path that some system would take as starting elsewhere (a drive, a share, a root), or cut at NUL.
std::optional<std::vector<std::string_view>> relative_components(std::string_view path);

} // namespace updater

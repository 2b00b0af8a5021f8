#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace toolkit {

/// What a folder below the resources folder holds, sorted. Empty if it can't be read.
std::vector<std::string> asset_names(std::string_view folder);

} // namespace toolkit

#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace toolkit {

/// Returns the sorted names of the files in a subfolder of the resources folder. Empty if the subfolder can't be read.
std::vector<std::string> asset_names(std::string_view folder);

} // namespace toolkit

#pragma once

#include <string_view>

namespace toolkit {

/// Decodes an asset on another thread. Called before `run`, so that the first frame needn't wait for the asset.
void decode_ahead(std::string_view png);

} // namespace toolkit

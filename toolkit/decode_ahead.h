#pragma once

#include <string_view>

namespace toolkit {

/// Called before `run`, it decodes an asset while the toolkit starts, so that the first frame need not wait for it.
void decode_ahead(std::string_view png);

} // namespace toolkit

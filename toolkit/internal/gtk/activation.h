#pragma once

#include <string>

namespace toolkit {

/// See `accept_activation`.
void give_display_activation(std::string const& token);

} // namespace toolkit

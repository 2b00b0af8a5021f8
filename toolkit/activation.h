#pragma once

#include <string>

namespace toolkit {

/// The next window that opens or is activated may come to the front: the user has asked for it through another process,
/// and this is the token that the desktop started that one with. An empty one gives no leave.
void accept_activation(std::string const& token);

} // namespace toolkit

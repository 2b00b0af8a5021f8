#pragma once

#include <string_view>
#include <vector>

namespace update_agent {

/// Runs the update agent and returns the exit status. Prepares the update that an install plan describes, prints one
/// status line for the client, waits for the client to end, installs the update, and starts the launcher.
/// With `--keep-profile`, used by `cmake --install`, only carries the service profile of one version over into another.
int run(std::vector<std::string_view> const& command_line);

} // namespace update_agent

#pragma once

#include <string>
#include <vector>

namespace launcher {

/// Starts the active client of the manifest or, if that can't be started, the previous one. Doesn't wait for the client
/// to end. Returns the exit status: 1 if no client was started, with the reason in a log in the working folder.
int launch_active_version(std::vector<std::string> const& arguments);

} // namespace launcher

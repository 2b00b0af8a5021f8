#pragma once

#include <string>
#include <vector>

namespace launcher {

/// Starts the client that the manifest beside this program names or, if that can't be started, the previous one, and
/// doesn't wait for it. Answers the exit status: 1 if nothing was started, with the reason in a log in the working
/// folder.
int launch_active_version(std::vector<std::string> const& arguments);

} // namespace launcher

#pragma once

#include <string_view>
#include <vector>

namespace update_agent {

/// The whole run, from the command line to the exit status: prepares the update that a plan describes, tells the
/// client in one line whether it may quit, waits for its end, installs, and starts the launcher.
/// Or, for an installation by hand, carries the profile of one version's resources into another's.
int run(std::vector<std::string_view> const& command_line);

} // namespace update_agent

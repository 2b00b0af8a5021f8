#pragma once

namespace app {

/// The whole program, in the mode that the command line chooses. Returns the exit status.
int run_program(int argument_count, char const* const* arguments);

} // namespace app

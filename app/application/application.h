#pragma once

namespace app {

/// Runs the client or the protocol viewer, as the command line says. Returns the exit status.
int run_program(int argument_count, char const* const* arguments);

} // namespace app

#include "app/application/application.h"

#include <cstdio>
#include <cstdlib>

int main(int argument_count, char** arguments)
{
    auto const status = app::run_program(argument_count, arguments);

    // Nobody waits for a network thread, which may be in the middle of a handshake: the libraries must not be
    // taken down under it.
    std::fflush(nullptr);
    std::_Exit(status);
}

#include "app/application/application.h"

#include <cstdio>
#include <cstdlib>

int main(int argument_count, char** arguments)
{
    auto const status = app::run_program(argument_count, arguments);

    // Skips the destructors of static objects: a network thread may still be in the middle of a handshake that uses
    // them.
    std::fflush(nullptr);
    std::_Exit(status);
}

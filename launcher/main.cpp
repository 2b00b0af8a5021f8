#include "launcher/launch.h"

#include <algorithm>

int main(int argument_count, char** arguments)
{
    return launcher::launch_active_version({arguments + std::min(argument_count, 1), arguments + argument_count});
}

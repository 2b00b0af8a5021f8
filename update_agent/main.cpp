/*
 * Hands all arguments, program name included, to `run` for the exit status.
 */
#include "update_agent/agent.h"

int main(int argument_count, char** arguments)
{
    return update_agent::run({arguments, arguments + argument_count});
}

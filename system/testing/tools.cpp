/*
 * Runs programs and waits for conditions on behalf of tests, turning failures into exceptions.
 */
#include "system/testing/tools.h"

#include "system/testing/results.h"

#include <fmt/core.h>

#include <thread>

std::string run_tool(Path const& program, std::vector<std::string> arguments, Environment::Variables variables)
{
    constexpr auto piped = Command::Output::Piped;
    auto process = must(Process::start({program, std::move(arguments), std::move(variables), {}, piped, piped}));
    std::string output;
    // Reads all output before waiting for the exit, since a program can block on a full pipe. The
    // limit applies to each line anew.
    while (auto const line = process.read_line(hang_limit))
        output += *line + "\n";
    if (auto const status = must(process.wait(hang_limit)))
        throw std::runtime_error(fmt::format("{} ended with status {}: {}", program.string(), status, output));
    return output;
}

void eventually(std::string_view what, std::function<bool()> const& holds)
{
    // The condition is tested before the deadline, so it gets one more chance after the last
    // sleep, and one that already holds costs no delay.
    for (Deadline const deadline(hang_limit); !holds(); std::this_thread::sleep_for(30ms))
        if (deadline.remaining() == 0s)
            throw std::runtime_error(fmt::format("waited in vain for {}", what));
}

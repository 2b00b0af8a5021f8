/*
 * Formats a diagnostic line and writes it to standard error, to a file or to both. The two shorter
 * functions only choose the environment and the console switch for the general one.
 */
#include "system/trace.h"

#include "system/files.h"

#include <cstdio>

void write_trace(Environment const& environment, TraceConsole console, std::string_view message)
{
    auto const file = environment.get("OMBRIVANTEL_TRACE_FILE");
    if (console == TraceConsole::Off && !file)
        return;

    // The line is built whole and written in one call, so lines of several threads don't mix on
    // standard error.
    auto const line = "ombrivantel: " + std::string(message) + "\n";
    if (console == TraceConsole::On)
        std::fwrite(line.data(), 1, line.size(), stderr);
    if (file)
        files::append(*file, as_bytes(line));
}

void trace_line(std::string_view message)
{
    auto const environment = Environment::of_process();
    write_trace(environment, environment.has("OMBRIVANTEL_TRACE") ? TraceConsole::On : TraceConsole::Off, message);
}

void trace_to_console(std::string_view message)
{
    // An empty environment names no trace file, so this text goes to the console alone.
    write_trace(Environment(Environment::Variables{}), TraceConsole::On, message);
}

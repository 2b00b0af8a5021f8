#pragma once

#include "system/environment.h"

#include <string_view>

enum class TraceConsole { Off, On };

/// Writes "ombrivantel: ", the message and a line feed to standard error if `TraceConsole` is `On`, and to the file
/// that `OMBRIVANTEL_TRACE_FILE` names, if any. Ignores failures. Thread-safe.
void write_trace(Environment const&, TraceConsole, std::string_view message);

/// Writes a diagnostic line, to standard error only while `OMBRIVANTEL_TRACE` is set.
void trace_line(std::string_view message);

/// Writes to standard error alone. For raw traffic, which has its own switch.
void trace_to_console(std::string_view message);

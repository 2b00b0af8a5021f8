#pragma once

#include "system/environment.h"

#include <string_view>

enum class TraceConsole { Off, On };

/// Writes "ombrivantel: ", the message and a line feed to standard error if so told, and to the file that
/// `OMBRIVANTEL_TRACE_FILE` names if there is one. Failures are swallowed. Any thread may call it.
void write_trace(Environment const&, TraceConsole, std::string_view message);

/// The application's diagnostic line; `OMBRIVANTEL_TRACE` turns its console copy on, from one line to the next.
void trace_line(std::string_view message);

/// To standard error alone, for lines that hold raw traffic and have a switch of their own.
void trace_to_console(std::string_view message);

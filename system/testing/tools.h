#pragma once

#include "system/process.h"

#include <functional>

/// The timeout for events that must happen. Ends a hung test, and is long enough for the slowest machine.
inline constexpr Duration hang_limit = 5min;

/// Runs a program to its end and returns its output, including standard error. Throws if the exit status isn't 0.
std::string run_tool(Path const& program, std::vector<std::string> arguments, Environment::Variables = {});

/// Polls until `holds` returns true, for events that send no signal. Throws after `hang_limit`, naming `what`.
void eventually(std::string_view what, std::function<bool()> const& holds);

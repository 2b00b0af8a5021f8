#pragma once

#include "system/process.h"

#include <functional>

/// How long tests wait for what is bound to happen. It ends a hang, and no machine is too slow for it.
inline constexpr Duration hang_limit = 5min;

/// Runs a program to its end and answers what it has printed, errors included. Any status but 0 throws.
std::string run_tool(Path const& program, std::vector<std::string> arguments, Environment::Variables = {});

/// For what is bound to happen and gives no signal. Throws when it hasn't within the `hang_limit`.
void eventually(std::string_view what, std::function<bool()> const& holds);

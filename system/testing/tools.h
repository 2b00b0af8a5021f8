#pragma once

#include "system/process.h"

#include <functional>

/// Runs a program to its end and answers what it has printed, errors included. Any status but 0 throws.
std::string run_tool(Path const& program, std::vector<std::string> arguments, Environment::Variables = {});

/// For what is bound to happen and gives no signal. Throws when it hasn't, after a time that any machine needs.
void eventually(std::string_view what, std::function<bool()> const& holds);

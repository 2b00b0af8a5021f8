#include "app/application/command_line.h"

#include "system/decimal.h"

#include <algorithm>

namespace app {
namespace {

/// Only the first "--dock-action" counts, even if its value is invalid.
std::optional<std::uint64_t> dock_action_in(std::span<std::string_view const> arguments)
{
    auto const option = std::ranges::find(arguments, "--dock-action");
    if (arguments.end() - option < 2)
        return std::nullopt;
    return strings::parse_decimal<std::uint64_t>(option[1]);
}

} // namespace

CommandLine CommandLine::read(std::span<std::string_view const> arguments)
{
    if (std::ranges::find(arguments, "--protocol-viewer") != arguments.end())
        return {.mode = RunMode::ProtocolViewer};
    return {.dock_action = dock_action_in(arguments)};
}

} // namespace app

#include "app/application/command_line.h"

#include "system/strings.h"

#include <algorithm>

namespace app {
namespace {

/// Only the first "--dock-action" counts, even when its value is unfit.
std::optional<std::uint64_t> dock_action_in(std::span<std::string_view const> arguments)
{
    auto const option = std::ranges::find(arguments, "--dock-action");
    if (arguments.end() - option < 2)
        return std::nullopt;
    auto const value = option[1];
    return strings::parse_integer<std::uint64_t>(value.substr(value.starts_with('+')));
}

} // namespace

CommandLine CommandLine::read(std::span<std::string_view const> arguments)
{
    if (std::ranges::find(arguments, "--protocol-viewer") != arguments.end())
        return {.mode = RunMode::ProtocolViewer};
    return {.dock_action = dock_action_in(arguments)};
}

} // namespace app

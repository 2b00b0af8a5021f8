#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

namespace app {

enum class RunMode { Client, ProtocolViewer };

struct CommandLine {
    RunMode mode = RunMode::Client;
    std::optional<std::uint64_t> dock_action;

    /// `arguments` begin with the program's path. Unknown arguments are ignored.
    static CommandLine read(std::span<std::string_view const> arguments);
};

} // namespace app

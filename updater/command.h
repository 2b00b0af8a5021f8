#pragma once

#include <cstdint>

namespace updater {

enum class UpdateCommand : std::uint8_t {
    Check,
    Proceed, ///< Downloads and stages the offered update, or installs the staged one.
    Dismiss,
    Shutdown,
};

} // namespace updater

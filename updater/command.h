#pragma once

#include <cstdint>

namespace updater {

enum class UpdateCommand : std::uint8_t {
    Check,
    Proceed, ///< Fetches and stages the update that is offered, or installs the one that is staged.
    Dismiss,
    Shutdown,
};

} // namespace updater

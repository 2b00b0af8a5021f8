#pragma once

#include "system/environment.h"
#include "system/mailbox.h"

#include <cstdint>

/// Each item of the client's menu in the dock starts a second process with the item's number, which hands it to the
/// client that is running already.
namespace app {

struct DockAction {
    std::uint8_t number;
    std::string activation; ///< See `toolkit::accept_activation`.
};

/// Whether a running client took the number. The environment is the one that the desktop started this process with.
bool hand_over_dock_action(Environment const&, std::uint64_t number);

/// Calls `receive`, on a thread of its own, for each action handed over while the result lives.
/// Null when another client receives them already.
std::unique_ptr<Mailbox> listen_for_dock_actions(Environment const&, std::function<void(DockAction)> receive);

} // namespace app

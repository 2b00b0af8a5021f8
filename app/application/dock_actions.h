#pragma once

#include "system/environment.h"
#include "system/mailbox.h"

#include <cstdint>

/// Each item of the client's dock menu starts a second process, which passes the item's number to the running client.
namespace app {

struct DockAction {
    std::uint8_t number;
    std::string activation; ///< See `toolkit::accept_activation`.
};

/// Returns whether a running client accepted the number. Takes the environment that the desktop started this process
/// with, because it holds the activation token.
bool hand_over_dock_action(Environment const&, std::uint64_t number);

/// Calls `receive` on a separate thread for each dock action, for as long as the returned mailbox exists.
/// Returns null if another client is listening already.
std::unique_ptr<Mailbox> listen_for_dock_actions(Environment const&, std::function<void(DockAction)> receive);

} // namespace app

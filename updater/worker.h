#pragma once

#include "updater/command.h"
#include "updater/config.h"
#include "updater/events.h"

#include <stop_token>

namespace updater {

/// A command, and the way to stop the step that it starts, which gets to read no other command.
struct Order {
    UpdateCommand command;
    std::stop_token cancel;
};

/// Carries one update at a time from the feed to the agent. Returns at `Shutdown`, or when the orders end.
void run_update_worker(UpdaterConfig const&, Receiver<Order>, EventSender const&);

} // namespace updater

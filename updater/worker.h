#pragma once

#include "updater/command.h"
#include "updater/config.h"
#include "updater/events.h"

#include <stop_token>

namespace updater {

/// A command, and a token that cancels it. The worker reads no further command until it has carried this one out.
struct Order {
    UpdateCommand command;
    std::stop_token cancel;
};

/// Takes one update at a time from the feed to the update agent. Returns at `Shutdown`, or when the channel closes.
void run_update_worker(UpdaterConfig const&, Receiver<Order>, EventSender const&);

} // namespace updater

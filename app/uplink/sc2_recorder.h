#pragma once

#include "app/uplink/live_feed.h"
#include "core/session/recorder.h"

namespace app {

/// The recorder of a StarCraft II session. The first full sync waits for the members of all `rejoined` conversations,
/// so that these conversations appear on the page together.
std::unique_ptr<session::LiveFeedRecorder> new_live_feed_recorder(FeedOutlet,
                                                                  std::span<sc2::ConversationKey const> rejoined);

} // namespace app

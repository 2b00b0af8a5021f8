#pragma once

#include "app/uplink/live_feed.h"
#include "core/session/recorder.h"

namespace app {

/// The recorder of a StarCraft II session. Its first full sync waits until the conversations that are `rejoined` have
/// shown their members, so that the page gets them all at once.
std::unique_ptr<session::LiveFeedRecorder> new_live_feed_recorder(FeedOutlet,
                                                                  std::span<sc2::ConversationKey const> rejoined);

} // namespace app

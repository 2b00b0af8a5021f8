#pragma once

#include "app/uplink/live_feed.h"
#include "core/session/recorder.h"

namespace app {

/// The recorder of a Remastered or Warcraft III session. Its feed session starts with the first event to publish.
std::unique_ptr<session::LiveFeedRecorder> new_classic_feed_recorder(FeedOutlet, ProductKind,
                                                                     std::optional<std::string> own_battle_tag);

} // namespace app

#pragma once

#include "app/uplink/live_feed.h"
#include "system/testing/seeded_random.h"
#include "system/testing/test_clock.h"

namespace app {

/// Receives a recorder's events in place of the uplink's thread, and returns them as text.
struct FeedTap {
    using Texts = std::vector<std::string>;

    explicit FeedTap(std::size_t capacity = 1024) : channel(Channel<LiveFeedEnvelope>::bounded(capacity)) {}

    FeedOutlet outlet() { return {channel.sender, shared, clock, random}; }

    /// Returns what has arrived since the last call. An event's text is its JSON from the kind on, without quotes, such
    /// as "joined,channel:{key:party,name:Party}". A header's text is "header," and the product.
    Texts events();
    /// Like `events`, but only the kinds, separated by spaces.
    std::string kinds();

    TestClock clock;
    SeededRandom random;
    std::shared_ptr<LiveFeedShared> shared = std::make_shared<LiveFeedShared>(true, ClubNames{});
    Channel<LiveFeedEnvelope> channel;
};

} // namespace app

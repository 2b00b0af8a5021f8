#pragma once

#include "app/uplink/live_feed.h"
#include "system/testing/seeded_random.h"
#include "system/testing/test_clock.h"

namespace app {

/// Stands where the uplink's thread would, and tells what a recorder has sent since it was last asked.
struct FeedTap {
    using Texts = std::vector<std::string>;

    explicit FeedTap(std::size_t capacity = 1024) : channel(Channel<LiveFeedEnvelope>::bounded(capacity)) {}

    FeedOutlet outlet() { return {channel.sender, shared, clock, random}; }

    /// Each event's JSON from its kind on, without quotes: "joined,channel:{key:party,name:Party}". A header is
    /// "header" and its product.
    Texts events();
    /// Their kinds alone, with blanks between.
    std::string kinds();

    TestClock clock;
    SeededRandom random;
    std::shared_ptr<LiveFeedShared> shared = std::make_shared<LiveFeedShared>(true, ClubNames{});
    Channel<LiveFeedEnvelope> channel;
};

} // namespace app

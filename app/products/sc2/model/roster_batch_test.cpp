/*
 * Checks the timing of RosterBatch with made-up instants, so no test has to wait.
 */
#include "app/products/sc2/model/roster_batch.h"

#include <gtest/gtest.h>

namespace app {
namespace {

constexpr Instant start{1h};

/// Returns how long a batch is delayed if a new roster arrives every 50 ms.
Duration time_until_taken(RosterBatch& batch)
{
    for (auto now = start; now < start + 1min; now += 50ms) {
        batch.add({}, now);
        if (!batch.take_due(now).empty())
            return now - start;
    }
    return Duration::max();
}

TEST(RosterBatch, WaitsLongerWithEachRoster)
{
    RosterBatch batch;
    // The due times are 0 + 45, 20 + 69.75 and 40 + 108.1125 ms; the last is rounded down to whole
    // microseconds.
    for (auto const& [arrival, due] : {std::pair{0ms, 45'000us}, {20ms, 89'750us}, {40ms, 148'112us}}) {
        batch.add({}, start + arrival);
        EXPECT_EQ(std::chrono::floor<std::chrono::microseconds>(*batch.due_at() - start), due);
    }
}

TEST(RosterBatch, DelayIsLimitedDespiteConstantUpdates)
{
    RosterBatch batch;
    // The limit of 380 ms falls between two steps of 50 ms, so the lists are taken at 400 ms.
    EXPECT_EQ(time_until_taken(batch), 400ms);
    EXPECT_FALSE(batch.due_at());

    batch.set_hovered(true, start);
    // The first postponement is at 400 ms, and ten more seconds pass from there.
    EXPECT_EQ(time_until_taken(batch), 10'400ms);
}

TEST(RosterBatch, IsDueAsSoonAsThePointerLeaves)
{
    RosterBatch batch;
    batch.set_hovered(true, start);
    batch.add({}, start);
    // This postpones the lists to 1400 ms, so the result below depends on the pointer leaving.
    EXPECT_TRUE(batch.take_due(start + 1s).empty());
    batch.set_hovered(false, start + 1100ms);
    EXPECT_EQ(batch.take_due(start + 1100ms).size(), 1);
}

} // namespace
} // namespace app

/*
 * Checks that scheduling a timer wakes the loop only if the timer becomes the next one due.
 */
#include "toolkit/internal/desktop/task_queue.h"

#include "toolkit/task.h"

#include <gtest/gtest.h>

namespace toolkit {
namespace {

TEST(TaskQueue, WakesTheLoopOnlyForTheNextDueTimer)
{
    constexpr Instant start{};
    TaskQueue tasks;
    // Without these owners the timers would expire at once and `next_due` would discard them.
    std::vector<Task> kept;
    int wakes = 0;
    tasks.set_waker([&] { ++wakes; });
    auto const wakes_for = [&](Duration delay) {
        int const before = wakes;
        kept.push_back(tasks.schedule(start + delay, {}, [] {}));
        return wakes - before;
    };
    EXPECT_EQ(wakes_for(2s), 1);
    EXPECT_EQ(wakes_for(3s), 0);
    EXPECT_EQ(wakes_for(1s), 1);
    EXPECT_EQ(tasks.next_due(), start + 1s);
}

} // namespace
} // namespace toolkit

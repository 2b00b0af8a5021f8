/*
 * Checks that formatting follows a TZ change within the running process.
 */
#include "system/clock.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace {

TEST(Clock, LocalTimeFollowsAChangeOfTheTimeZone)
{
    setenv("TZ", "UTC0", 1);
    EXPECT_EQ(format_local_time(WallTime(), "%H:%M"), "00:00");
    // POSIX offsets count westwards, so this zone is three hours ahead of UTC.
    setenv("TZ", "UTC-3", 1);
    EXPECT_EQ(format_local_time(WallTime(), "%H:%M"), "03:00");
    unsetenv("TZ");
}

} // namespace

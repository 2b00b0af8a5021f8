#include "core/session/watchdog.h"

#include "system/net/tcp.h"
#include "system/testing/results.h"
#include "system/testing/test_clock.h"

#include <gtest/gtest.h>

namespace session {
namespace {

struct Watched : testing::Test {
    Result<std::size_t> read(Duration timeout)
    {
        std::uint8_t byte = 0;
        return connection.read({&byte, 1}, timeout);
    }

    /// Waits long enough for the watchdog to check the clock.
    bool stays_open() { return read(400ms).error().is_timeout(); }

    TestClock clock;
    net::Listener listener = must(net::Listener::open());
    net::TcpStream connection = must(net::TcpStream::connect(net::Address::loopback(listener.port()), 60s));
    Watchdog watchdog{connection.shutdown_handle(), 30s, clock};
    CoreResult<> const broken = fail(CoreError::Transport, "broken");
};

TEST_F(Watched, IsCutAtTheTimeoutWhichRestartsAfterAPause)
{
    clock.advance(20s);
    watchdog.set_paused(true);
    clock.advance(4min);
    EXPECT_TRUE(stays_open());

    watchdog.set_paused(false);
    clock.advance(29'900ms);
    EXPECT_TRUE(stays_open());

    clock.advance(100ms);
    EXPECT_TRUE(read(60s).error().is_closed());
    EXPECT_EQ(watchdog.conclude(broken).error().detail(),
              "Battle.net accepted the connection but never answered the sign-in.");
    EXPECT_TRUE(watchdog.conclude(CoreResult<>())) << "the sign-in succeeded before the cut";
}

TEST_F(Watched, StaysOpenAfterTheWatchdogHasStopped)
{
    EXPECT_EQ(watchdog.conclude(broken).error(), broken.error());
    clock.advance(1h);
    EXPECT_TRUE(stays_open());
}

} // namespace
} // namespace session

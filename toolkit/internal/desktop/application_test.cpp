/*
 * Tests windows, tasks, quitting and actions through the public functions, on a `TestDesktop`
 * whose time the tests advance themselves. Callbacks add words to a journal, and one comparison
 * with `take` then checks which of them ran and in which order. Closing is posted, so the tests
 * let the desktop settle before they look at the effects.
 */
#include "system/testing/results.h"
#include "toolkit/testing/journal.h"
#include "toolkit/testing/test_window.h"

#include <gtest/gtest.h>

#include <thread>

namespace toolkit {
namespace {

class Application : public testing::Test {
protected:
    Window& open(std::string title)
    {
        return open_window({.title = title, .closed = journal.notes("closed-" + title)}, [](Window&) { return div(); });
    }

    // Declared before the desktop and so destroyed after it: callbacks that the desktop's windows
    // still hold never outlive the journal.
    Journal journal;
    TestDesktop desktop;
};

TEST_F(Application, TasksRunOnTimeUnlessCancelled)
{
    Instant const start = now();
    auto const stamp = [&] { journal.add(std::to_string((now() - start) / 1ms)); };
    Task const once = after(70ms, stamp);
    Task dropped = after(60ms, journal.notes("dropped"));
    Task repeating;
    repeating = every(50ms, [&] {
        stamp();
        dropped.cancel();
        // The tick at 50 ms cancels the task due at 60 ms. At 150 ms the task is replaced from
        // within its own work, which ends the repetition and leaves a single run at 150 + 1000 =
        // 1150 ms.
        if (now() - start == 150ms)
            repeating = after(1s, stamp);
    });
    desktop.advance(1h);
    EXPECT_EQ(journal.take(), "50 70 100 150 1150");
}

TEST_F(Application, FunctionsPostedByAThreadRunInOrder)
{
    std::vector<int> seen;
    // Declared after `seen`, so the thread is joined before the vector is destroyed. The thread
    // itself never touches the vector; only the posted functions do.
    std::jthread const poster([&seen] {
        for (int number = 0; number < 1000; ++number)
            post([&seen, number] { seen.push_back(number); });
    });
    ASSERT_TRUE(desktop.wait_until([&] { return seen.size() == 1000; }));
    EXPECT_TRUE(std::ranges::is_sorted(seen));
}

TEST_F(Application, QuitsWithTheLastWindowAndReportsEachClosedWindowOnce)
{
    Window &first = open("a"), &second = open("b");
    first.close();
    first.close();
    desktop.settle();
    EXPECT_FALSE(desktop.has_quit);
    second.close();
    desktop.settle();
    EXPECT_TRUE(desktop.has_quit);
    EXPECT_EQ(journal.take(), "closed-a closed-b");
}

TEST_F(Application, QuitsFromATask)
{
    open("a");
    // `quit` only posts the closing, so `advance` must also run what a timer has posted.
    Task const task = after(1s, quit);
    desktop.advance(1s);
    EXPECT_TRUE(desktop.has_quit);
    EXPECT_EQ(journal.take(), "closed-a");
}

TEST_F(Application, ActionsOfAWindowWorkFromOtherWindowsUntilItCloses)
{
    Window& main = open("main");
    main.on_action("Settings", journal.notes("window"));
    on_action("Settings", journal.notes("application"));
    bind_key("ctrl-,", "Settings");
    TestWindow other(open("other"));
    // `other` has no handler for the action, so the one of `main` takes it before the
    // application's handler is asked. Once `main` is closed, the application's handler is the only
    // one left.
    other.key("ctrl-,");
    main.close();
    desktop.settle();
    EXPECT_TRUE(perform("Settings"));
    EXPECT_FALSE(perform("Unknown"));
    EXPECT_EQ(journal.take(), "window closed-main application");
}

TEST_F(Application, OpensOnlyWebAddresses)
{
    for (char const* refused : {"file:///etc/passwd", "javascript:alert(1)", "--help", "https://", ""})
        EXPECT_FALSE(open_address(refused)) << refused;
    must(open_address("HTTPS://Example.org/a b"));
    // The scheme and host arrive in lower case and the space is escaped, which shows that the
    // parsed form is opened.
    EXPECT_EQ(desktop.opened_addresses, std::vector<std::string>{"https://example.org/a%20b"});
}

TEST_F(Application, AMessageBoxShowsItsTextUntilConfirmed)
{
    show_message("About", "one\n\ntwo");
    TestWindow box(*desktop.window_titled("About"));
    EXPECT_TRUE(box.shows("one\n\ntwo"));
    box.click("ok");
    EXPECT_FALSE(box.is_open());
}

} // namespace
} // namespace toolkit

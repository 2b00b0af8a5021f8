#include "client/testing/viewer_window.h"
#include "realm/testing/quiet_realm.h"
#include "system/testing/results.h"

#include <gtest/gtest.h>

namespace client {
namespace {

using toolkit::Color;
using toolkit::Point;
using toolkit::rgb;
using toolkit::VirtualDisplay;
using namespace viewer_window;

// Positions in the viewer at its initial size.
constexpr Point on_the_bits_header{500, 64};
constexpr Point pause_button{572, 17};
constexpr Point edge_of_the_pause_button{572, 2};
constexpr Point clear_button{652, 17};
constexpr Point empty_title_bar{200, 17};
constexpr Point record_splitter{303, 400};
/// In the main window, on the games list.
constexpr Point sign_out_button{988, 17};

struct RealViewer : testing::Test, realm::QuietRealm {
    void await_pixel(std::string_view what, Point point, Color color, bool there = true)
    {
        VirtualDisplay::wait_for(what, [&] { return (display.pixel(viewer, point) == color) == there; });
    }

    void drag(Point from, Point distance)
    {
        display.move(viewer, from);
        display.press();
        display.move_by({distance.x / 2, distance.y / 2});
        display.move_by({distance.x / 2, distance.y / 2});
        display.release();
    }

    void choose_in_the_dock(char const* number)
    {
        EXPECT_EQ(must(client.launch({"--dock-action", number}).wait(VirtualDisplay::patience)), 0);
    }

    void await_viewers(std::size_t count)
    {
        VirtualDisplay::wait_for("the number of viewers", [&] {
            auto const found = display.run("xdotool", {"search", "--onlyvisible", "--name", "Protocol Viewer"});
            return (found ? found->size() : 0) == count;
        });
    }

    RunningClient client{{{"OMBRIVANTEL_SERVICE_PROFILE", realm->profile_file()}}};
    VirtualDisplay& display = client.display();
    RunningClient::WindowId viewer;
};

TEST_F(RealViewer, ShowsTheBitsOfASentChatLine)
{
    client.sign_in("Mira");
    client.enter_chat();
    client.open_viewer();
    viewer = find(display);
    client.window();
    client.say("good evening");

    select_sent_line(display, "good evening");
    display.click(viewer, on_bit(1));
    await_pixel("another selection", on_bit(40), selected_bit, false);
    EXPECT_EQ(display.pixel(viewer, on_bit(2)), selected_bit) << "the command's bits";

    drag(record_splitter, {60, 0});
    display.move(viewer, on_the_bits_header);
    await_pixel("the wider list", {record_splitter.x + 60, record_splitter.y}, splitter);

    display.click(viewer, pause_button);
    display.click(viewer, clear_button);
    await_pixel("the lit button", edge_of_the_pause_button, rgb(0x2d88ac));
    await_pixel("the empty window", field_splitter, splitter, false);
}

TEST_F(RealViewer, IsEmptiedByASignOutEvenIfPaused)
{
    client.sign_in("Mira");
    client.open_viewer();
    viewer = find(display);
    display.click(viewer, pause_button);
    display.move(viewer, empty_title_bar);
    await_pixel("the lit button", edge_of_the_pause_button, rgb(0x2d88ac));

    VirtualDisplay::wait_for("the sign-out", [&] {
        display.click(client.window(), sign_out_button, 2);
        return !is_in("Mira", sc2::ConversationKey::general());
    });
    await_pixel("the empty window", field_splitter, splitter, false);
}

TEST_F(RealViewer, StaysOpenAfterTheMainWindowIsClosed)
{
    client.sign_in("Mira");
    choose_in_the_dock("3");
    await_viewers(1);

    client.window();
    display.key("alt+F4");
    VirtualDisplay::wait_for("the session to end", [&] { return !is_in("Mira", sc2::ConversationKey::general()); });
    for (auto const number : {"1", "2", "3"})
        choose_in_the_dock(number);

    for (std::size_t const open : {2, 1}) {
        await_viewers(open);
        display.window(RunningClient::viewer_title);
        display.key("ctrl+comma");
        display.key("alt+F4");
    }
    EXPECT_EQ(must(client.process().wait(VirtualDisplay::patience)), 0);
}

TEST_F(RealViewer, RunsAloneWithSamples)
{
    client.sign_in_page();
    auto alone = client.launch({"--dock-action", "2", "--protocol-viewer"});
    viewer = find(display);
    await_pixel("a sample's routing header", on_bit(10), selected_bit);

    auto const before = display.bounds(viewer);
    display.move(viewer, empty_title_bar);
    display.press();
    VirtualDisplay::wait_for("the window to move", [&] {
        display.move_by({0, 10});
        return display.bounds(viewer).y > before.y;
    });
    display.release();

    VirtualDisplay::wait_for("the viewer to end", [&] {
        if (display.shows(RunningClient::viewer_title))
            display.click(viewer, {before.w - 23, 17});
        return alone.wait(30s).has_value();
    });
    EXPECT_EQ(must(alone.wait(0s)), 0);
}

} // namespace
} // namespace client

#include "client/testing/running_client.h"

#include <gtest/gtest.h>

namespace client {
namespace {

using toolkit::Point;
using toolkit::VirtualDisplay;

// Places in a window of the first size.
constexpr Point friends_button{1130, 737};
constexpr Point panel_frame{766, 470};
constexpr Point first_row{950, 388};
constexpr Point whisper_box_edge{1100, 612};
constexpr Point last_bubble_of_the_peer{792, 586};
constexpr Point accept_button{740, 617};
constexpr Point accept_button_edge{740, 598};

/// Like a peer's bubble, and unlike the panel's ground.
bool is_violet(toolkit::Color color)
{
    auto const red = color.rgba >> 24;
    auto const green = color.rgba >> 16 & 0xff;
    return red > green + 5;
}

TEST(RealClient, AResidentAnswersAWhisperAndInvitesToAGroup)
{
    RunningClient client;
    auto& display = client.display();
    client.sign_in("Mira");
    client.enter_chat();
    auto const main = client.window();
    auto const await_blue = [&](std::string_view what, Point place) {
        VirtualDisplay::wait_for(what, [&] { return is_bright_blue(display.pixel(main, place)); });
    };
    auto const whisper = [&](std::string_view line) {
        display.type(line);
        display.key("Return");
    };

    display.click(main, friends_button);
    await_blue("the panel", panel_frame);
    display.click(main, first_row);
    await_blue("the conversation", whisper_box_edge);
    whisper("hello");
    VirtualDisplay::wait_for("the answer", [&] { return is_violet(display.pixel(main, last_bubble_of_the_peer)); });

    whisper("may I join your group?");
    display.key("Escape");
    await_blue("the invitation", accept_button_edge);
    VirtualDisplay::wait_for("the card to go", [&] {
        display.click(main, accept_button);
        display.move(main, friends_button);
        return !is_bright_blue(display.pixel(main, accept_button_edge));
    });
}

} // namespace
} // namespace client

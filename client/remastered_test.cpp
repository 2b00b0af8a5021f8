/*
 * Tests the Remastered window of the real client, where lines and commands are typed on the
 * display and Kestrel answers through the realm's stage. The long test goes from chat commands
 * over the member search and a whisper to a visit to another game, and ends by joining a channel.
 * The short one covers a lost connection.
 */
#include "client/testing/classic_game_window.h"

#include <gtest/gtest.h>

namespace client {
namespace {

using toolkit::Point;
using toolkit::VirtualDisplay;

// Positions in the Remastered window at its initial size.
constexpr Point first_member{1000, 172};
constexpr Point first_members_edge{1000, 153};
constexpr Point second_members_dot{1132, 213};
constexpr Point friends_button{1130, 742};
constexpr Point friends_panel_frame{950, 261};
constexpr Point first_friend{950, 388};
constexpr Point whisper_box_edge{1000, 647};

struct RealRemastered : testing::Test, ClassicGameWindow {
    RealRemastered() : ClassicGameWindow(ProductKind::Remastered) {}

    auto scr_stage() { return realm->scr_world().stage(); }

    void kestrel_says(std::string const& line)
    {
        auto const stage = scr_stage();
        // The result of `find` is used unchecked, so Kestrel has to be on the stage.
        stage->say(*stage->find("Kestrel"), line);
    }
};

TEST_F(RealRemastered, SendsCommandsSearchesMembersAndWhispers)
{
    say("good evening");
    await_line("Mira: good evening");
    kestrel_says("and to you");
    await_line("Kestrel: and to you");
    say("/me bows");
    await_line("* Mira bows");
    say("/away");
    await_line("marked as being away.");

    display.move(window, first_member);
    display.type("kestr");
    display.key("Down");
    await_lit("the selection", first_members_edge);
    // The top byte of the colour is red. The dot counts as gone once red is below 40: 39 passes,
    // 40 doesn't.
    VirtualDisplay::wait_for("everybody else to slide out",
                             [&] { return display.pixel(window, second_members_dot).rgba >> 24 < 40; });

    whisper_to_a_friend(friends_button, friends_panel_frame, first_friend, whisper_box_edge);
    visit_starcraft2([this] { kestrel_says("while you were out"); });
    await_line("Kestrel: while you were out");

    say("/join Den");
    // Asks the realm instead of the display. The count must be exactly one, so Mira has to be
    // alone in Den.
    VirtualDisplay::wait_for("the join", [&] { return scr_stage()->channel("Den").members.size() == 1; });
}

TEST_F(RealRemastered, KeepsTheDraftThroughAReconnect)
{
    say_across_a_lost_connection("as I was saying");
}

} // namespace
} // namespace client

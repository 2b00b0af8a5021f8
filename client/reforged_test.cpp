/*
 * Tests the Warcraft III window of the real client from both sides: mouse and keys act on the
 * display, while Kestrel speaks and channel membership is read directly on the realm's stage. One
 * test works with the channel tabs, the other with the member search, the panels and a visit to
 * another game. Both rely on fixed points that are lit or dark depending on what is open.
 */
#include "client/testing/classic_game_window.h"

#include <gtest/gtest.h>

namespace client {
namespace {

using toolkit::Point;
using toolkit::VirtualDisplay;

// Positions in the Warcraft III window at its initial size.
constexpr Point first_tab{130, 21}, second_tab{320, 21};
constexpr Point first_tabs_underline{130, 41}, second_tabs_underline{320, 41};
constexpr Point first_tabs_cross{206, 21};
// The plus follows the last tab, so this point is right only while a single tab is open.
constexpr Point plus_behind_one_tab{254, 21};
constexpr Point first_member{1040, 174};
constexpr Point first_members_edge{1040, 154};
constexpr Point second_members_frame{931, 217};
constexpr Point clan_button{1091, 745}, friends_button{1141, 745};
constexpr Point clan_halls_frame{277, 390};
constexpr Point friends_panel_frame{765, 470}, first_friend{950, 392}, whisper_box_edge{1000, 647};
constexpr Point settings_item{880, 143};
constexpr Point settings_frame{590, 90};

struct RealReforged : testing::Test, ClassicGameWindow {
    RealReforged() : ClassicGameWindow(ProductKind::Warcraft3) {}

    // Kestrel enters the channel before speaking, so callers needn't place him there first.
    void kestrel_says(std::string_view channel, std::string_view line)
    {
        auto const stage = realm->wc3_world().stage();
        auto& kestrel = stage->player(realm::resident_named("Kestrel"));
        stage->enter(kestrel, *stage->channel_named(channel));
        stage->say(kestrel, *stage->channel_named(channel), line);
    }

    // Looks for a member with a link instead of a name. This stands for Mira as long as nobody
    // else in the channel has one.
    bool mira_is_in(std::string_view channel)
    {
        auto const stage = realm->wc3_world().stage();
        return std::ranges::any_of(stage->channel_named(channel)->members, &realm::Wc3Player::link);
    }

    // The frame point must be dark while the overlay is closed, or the second wait would never
    // end.
    void open_and_close(std::string_view what, Point button, Point frame)
    {
        display.click(window, button);
        await_lit(what, frame);
        display.key("Escape");
        VirtualDisplay::wait_for("the overlay to close", [&] { return !is_lit(frame); });
    }
};

TEST_F(RealReforged, JoinsReordersAndClosesTabs)
{
    say("well met");
    await_line("Mira: well met");

    display.click(window, plus_behind_one_tab);
    client.say("the tavern");
    await_lit("the second tab", second_tabs_underline);
    kestrel_says("The Tavern", "a round for all");
    await_line("Kestrel: a round for all");
    say("/join town square");
    // Town Square is already open, so the command returns to its tab. The old line in view proves
    // that the tab has kept its history.
    await_line("Mira: well met");

    display.move(window, second_tab);
    display.press();
    // Drags in two moves, first to x = 280 and then to x = 90, which is left of the first tab's
    // middle at 130, so that the tab is dropped in front of it.
    display.move(window, {second_tab.x - 40, second_tab.y});
    display.move(window, {first_tab.x - 40, first_tab.y});
    display.release();
    // The Tavern was dragged to the front, so the selected Town Square is now second and its
    // underline is lit there.
    await_lit("the selected tab in its new place", second_tabs_underline);
    display.click(window, first_tab);
    await_lit("the first tab", first_tabs_underline);
    await_line("Kestrel: a round for all");

    // The first tab is now The Tavern. Closing it must leave that channel on the realm, but not
    // Town Square.
    display.click(window, first_tabs_cross);
    VirtualDisplay::wait_for("the leave", [&] { return !mira_is_in("The Tavern"); });
    EXPECT_TRUE(mira_is_in("Town Square"));

    say_across_a_lost_connection("as I was saying");
}

TEST_F(RealReforged, OpensPanelsAndReturnsFromAnotherGame)
{
    // The second member has to be seen first. Otherwise the later wait for a dark frame could
    // succeed before the list was drawn.
    await_lit("the members", second_members_frame);
    display.move(window, first_member);
    display.type("kestr");
    display.key("Down");
    await_lit("the selection", first_members_edge);
    VirtualDisplay::wait_for("nobody else to be listed", [&] { return !is_lit(second_members_frame); });

    whisper_to_a_friend(friends_button, friends_panel_frame, first_friend, whisper_box_edge);
    open_and_close("the clan hall", clan_button, clan_halls_frame);
    // The settings are opened from an item on the account card, so the card has to be open first.
    open_the_account_card();
    open_and_close("the settings", settings_item, settings_frame);

    visit_starcraft2([this] { kestrel_says("Town Square", "while you were out"); });
    await_line("Kestrel: while you were out");
}

} // namespace
} // namespace client

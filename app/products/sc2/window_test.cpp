/*
 * Tests the tabs, the transitions between them and the chat's visibility behind dialogs, using a
 * scripted client and simulated pointer. The fixture starts with General open in slot 0, and
 * `join` adds private channels after it. Tabs are addressed by position in `tabs.open`, which is
 * turned into a tab id at each call, so after a move the same position means another tab.
 * Animations advance only with the window's clock.
 */
#include "app/products/sc2/window.h"

#include "app/products/sc2/actions/conversations.h"
#include "app/testing/scripted_client.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using namespace toolkit;
using testing::ElementsAre;

class Sc2Window : public testing::Test {
protected:
    Sc2Window()
    {
        client.connect();
        client.enter();
    }

    /// Opens and joins a private channel, and waits until the tab transition has ended.
    void join(std::string const& name)
    {
        open_conversation(client.view(), ConversationKey::Private{name});
        client.confirm_join(ConversationKey::Private{name}, next_slot++);
        window().advance(TabTransition::length);
    }

    TestWindow& window() { return client.window(); }
    Id tab(size_t position) { return {"channel-tab", client.sc2_ui().tabs.open.at(position).tab_id}; }
    Rect tab_bounds(size_t position) { return window().bounds(tab(position)); }

    ScriptedClient client;
    // Starts at 1 because General already has slot 0. Each joined channel needs a slot of its own
    // for messages to reach the right tab.
    uint8_t next_slot = 1;
};

TEST_F(Sc2Window, ClickOnATabCrossFadesToIt)
{
    join("Owls");
    // Owls is selected at this point, so the message for slot 0 arrives in a background tab and
    // marks it with a dot.
    client.chat(sc2::chat::Message{"anyone here?", sample_member(2, "Ilka"), 0});
    EXPECT_EQ(window().read(tab(0)), "GENERAL  • | ×");

    window().click(tab(0));
    // Half way through, both conversations are in the window, the previous one under the snapshot
    // ids.
    window().advance(TabTransition::length / 2);
    EXPECT_THAT(window().read("chat-transcript-transition"), testing::HasSubstr("Owls"));
    // Owls was joined without other members, so its roster lists just the user, Mira.
    EXPECT_EQ(window().read("roster-scroll-snapshot"), "Mira");

    window().advance(TabTransition::length);
    EXPECT_EQ(window().read(tab(0)), "GENERAL | ×");
    EXPECT_TRUE(window().shows("Ilka: anyone here?"));
    EXPECT_FALSE(window().shows("Owls"));
}

TEST_F(Sc2Window, DraggedTabMovesEvenIfDroppedOutsideTheStrip)
{
    join("Owls");
    // Taken before the drag, as the places that the two tabs should end up in.
    auto const first = tab_bounds(0), second = tab_bounds(1);
    window().press(first.center());
    window().move({second.center().x + 10, 400});
    window().advance(ui::TabWidthTransition::duration);
    // The tab was grabbed at its centre and the tabs are equally wide, so a pointer 10 past the
    // second centre puts its left edge 10 past the second tab's. Until the release, the order in
    // `tabs.open` is unchanged and position 0 is still General.
    EXPECT_EQ(tab_bounds(0).x, second.x + 10);
    EXPECT_EQ(tab_bounds(1).x, first.x);

    window().release({second.center().x + 10, -50});
    EXPECT_THAT(tab_titles(client.sc2_ui()), ElementsAre("Owls", "General"));
    // Dragging General does not select it.
    EXPECT_EQ(client.selected_tab().title, "Owls");
    EXPECT_EQ(tab_bounds(1), second);
}

TEST_F(Sc2Window, ClosingATabShrinksItAndLeavesTheChannel)
{
    join("Owls");
    // The drag region begins where the tabs end, so its left edge shows how much room they take.
    float const drag_room = window().bounds("window-drag-region").x;
    window().click({"close-channel-tab", client.selected_tab().tab_id});
    window().advance(ClosingTab::length / 2);
    EXPECT_EQ(window().bounds("window-drag-region").x, drag_room - 91);

    window().advance(ClosingTab::length);
    // The tab leaves the list only when the closing animation is over.
    EXPECT_THAT(tab_titles(client.sc2_ui()), ElementsAre("General"));
    EXPECT_EQ(client.worker().take<SessionCommand::Leave>().size(), 1u);

    // Closes the last tab as well, to reach the state without a conversation.
    window().click({"close-channel-tab", client.selected_tab().tab_id});
    window().advance(1s);
    EXPECT_TRUE(window().shows("Join a channel with + to begin chatting."));
    EXPECT_EQ(window().read("roster-header"), "No channel | 0 online");
    window().click("add-channel");
    // The command ends in a space, ready for the channel's name.
    EXPECT_EQ(client.sc2_ui().inputs.composer->text(), "/join ");
}

TEST_F(Sc2Window, LongTabTitleScrollsOnlyWhileHovered)
{
    join("The long long way round the map");
    float const resting = window().text_bounds("THE LONG").x;
    window().hover(tab(1));
    window().advance(10s);
    EXPECT_LT(window().text_bounds("THE LONG").x, resting - 10);
    window().move({400, 400});
    window().advance(10s);
    EXPECT_EQ(window().text_bounds("THE LONG").x, resting);
    // Once the title is back in place, no animation may keep asking for frames.
    EXPECT_FALSE(window().wants_frame());
}

TEST_F(Sc2Window, SixTabsLeaveRoomForButtonsAndDraggingInTheSmallestWindow)
{
    for (auto const* name : {"One", "Two", "Three", "Four", "Five"})
        join(name);
    window().resize(860, 540);
    auto const strip = window().bounds("channel-tabs"), drag_room = window().bounds("window-drag-region");
    // Strip, drag region and window buttons must adjoin without gap or overlap, even with General
    // and five more tabs in the narrow window.
    EXPECT_EQ(strip.right(), drag_room.x);
    EXPECT_GE(drag_room.w, 40);
    EXPECT_EQ(window().bounds("minimize-window").x, drag_room.right());
    EXPECT_LE(window().bounds("add-channel").right(), strip.right());
}

TEST_F(Sc2Window, DraggingATabToTheEdgeScrollsTheStrip)
{
    for (auto const* name : {"One", "Two", "Three", "Four", "Five"})
        join(name);
    window().resize(860, 540);
    auto const last = tab_bounds(5).center();
    Point const edge{window().bounds("channel-tabs").x + 20, last.y};
    window().press(last);
    window().move(edge);
    // The strip scrolls on while the pointer rests at the edge, so 40 steps of 50 ms give it 2
    // seconds of separate frames.
    for (int frame = 0; frame < 40; ++frame)
        window().advance(50ms);
    EXPECT_NEAR(tab_bounds(5).center().x, edge.x, 1);
    // The button is still down, but the strip has reached its end and must stop asking for frames.
    EXPECT_FALSE(window().wants_frame());
    window().release(edge);
    EXPECT_THAT(tab_titles(client.sc2_ui()), ElementsAre("Five", "General", "One", "Two", "Three", "Four"));
}

TEST_F(Sc2Window, ThePartyHasNoTab)
{
    client.confirm_join(ConversationKey::Party{}, sc2::chat::party_slot);
    join("Owls");
    EXPECT_EQ(window().read("channel-tabs"), "GENERAL | × | OWLS | × | +");
    // The party occupies position 1 without a tab, so Owls is at position 2. The click on General
    // first makes sure that the second click really changes the selection.
    window().click(tab(0));
    window().click(tab(2));
    EXPECT_EQ(client.selected_tab().title, "Owls");
}

TEST_F(Sc2Window, ChatStaysVisibleBehindConnectionDialogs)
{
    auto const tab_is_visible = [this] {
        auto const place = tab_bounds(0);
        window().advance(1s);
        // Samples a point just above the tab's lower edge after a second, when fades are over. One
        // colour component, from bits 8 to 15, has to exceed 0x80, which it would not if the tab
        // were faded out.
        return (window().pixel({place.center().x, place.bottom() - 2}).rgba >> 8 & 0xff) > 0x80;
    };
    client.view().sc2_session().status.connection_modal_open = true;
    EXPECT_TRUE(tab_is_visible());
    client.report(session::ClientEvent::Failed{"The line went dead."});
    // Without the dialog on screen, the check after it would prove nothing.
    ASSERT_TRUE(window().has("disconnect-reconnect"));
    EXPECT_TRUE(tab_is_visible());
}

TEST(AssetWarmup, EndsAfter180Milliseconds)
{
    // Uses a client of its own, because the fixture would already have entered and let time pass.
    ScriptedClient client;
    client.connect();
    client.view().games.entered = true;
    // 179 ms and then 1 more test both sides of the limit of 180.
    client.window().advance(179ms);
    EXPECT_TRUE(client.window().has("asset-warmup"));
    client.window().advance(1ms);
    EXPECT_FALSE(client.window().has("asset-warmup"));
}

} // namespace
} // namespace app

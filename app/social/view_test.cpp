/*
 * Drives the social panel through a scripted client: the tests click, type, move the pointer and
 * advance the window's time, then compare the texts and bounds that the window reports. Friends
 * arrive as snapshots through `chat`, whispers are mostly written straight into the sc2 session's
 * model, and outgoing messages are taken from the worker. The fixture leaves the panel open on its
 * lists, so a test starts from there.
 */
#include "app/testing/scripted_client.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using namespace sc2::chat;
using enum sc2::PresenceKind;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using toolkit::Id;

struct SocialPanel : testing::Test, ScriptedClient {
    SocialPanel()
    {
        connect();
        enter();
        open_panel();
    }

    void open_panel()
    {
        window().click("friends");
        window().advance(500ms);
    }

    void open(Id row)
    {
        // Advancing by the whole slide time means that the caller reads the panes after they have
        // come to rest.
        window().click(row);
        window().advance(SocialModel::slide_time);
    }

    void record(std::string_view peer, std::string text, bool outgoing = false, std::string time = "A")
    {
        // This changes the model without a click or a key, so the frame has to be requested here
        // before a test reads the window. A loop that calls `record_whisper` directly relies on a
        // later `record` for its frame.
        social.record_whisper({std::string(peer)}, std::move(text), outgoing, std::move(time));
        window().frame();
    }

    std::string lists() { return window().read("social-results-scroll"); }

    SocialModel& social = view().sc2_session().social;
};

TEST_F(SocialPanel, SortsOnlineFriendsFirstAndThenByName)
{
    EXPECT_EQ(lists(), "▾ | FRIENDS | 0 of 0 online | No Battle.net friends found.");
    // The names differ in case and presence on purpose. An Away friend counts as online and isn't
    // sorted behind the Available ones, "Charlie" comes after "bravo" although its capital letter
    // has the lower code, and the offline "Alpha" comes last. The "#7" isn't displayed.
    chat(FriendsSnapshot{{{.name = "bravo", .presence = Away, .target = person_called("bravo")},
                          {.name = "Alpha", .presence = Offline, .target = person_called("Alpha")},
                          {.name = "Charlie#7", .presence = Available, .target = {WhisperTarget::Name{"Charlie"}}},
                          {.name = "alpha", .presence = Available, .target = person_called("alpha")}}});
    EXPECT_EQ(lists(), "▾ | FRIENDS | 3 of 4 online | alpha | bravo | Charlie | Alpha");

    // The whisper is matched to the friend by the target's name, so Charlie leaves FRIENDS and the
    // count drops from 3 of 4 to 2 of 3. An outgoing line is not unread, hence no preview and no
    // number.
    record("Charlie", "gl hf", true);
    EXPECT_EQ(lists(), "▾ | WHISPERS | Charlie | A | ▾ | FRIENDS | 2 of 3 online | alpha | bravo | Alpha");
    window().click({"social-group", 1});
    EXPECT_EQ(lists(), "▾ | WHISPERS | Charlie | A | ▸ | FRIENDS | 2 of 3 online");
    window().click({"social-group", 0});
    EXPECT_EQ(lists(), "▸ | WHISPERS | ▸ | FRIENDS | 2 of 3 online");
}

TEST_F(SocialPanel, UnreadConversationsShowTheirLastLineAndCount)
{
    // The row's number stops at 99, while the heading counts in full: 150 + 1 + 1 = 152. The link
    // is left out of the preview, and the spaces around it shrink to one.
    for (int line = 0; line < 150; ++line)
        social.record_whisper({"Bo"}, "look https://example.org/a.png  here", false, "A");
    record("Kit", "https://example.org/b.gif");
    record("Zed", "ready?");
    // An own line becomes the preview and updates the time, but neither raises nor clears the
    // unread number, which stays 1.
    record("Zed", "lobbyLink(7,Relaxed 3v3);", true, "B");
    EXPECT_THAT(lists(), HasSubstr("152 unread | Bo | A | look here | 99 | Kit | A | Sent an image | 1 | "
                                   "Zed | B | You: Relaxed 3v3 | 1"));

    open({"social-whisper", 0});
    // Line numbers start at 0, so 149 is the last of the 150 lines. Opening the conversation also
    // marks it as read, which leaves 2 unread below.
    EXPECT_TRUE(window().has({"conversation-line", 149}));
    open("conversation-back");
    EXPECT_THAT(lists(), HasSubstr("2 unread | Bo | A | Kit"));
}

TEST_F(SocialPanel, GroupsLinesByTimeAndSender)
{
    struct Line {
        char const* text;
        bool outgoing;
        char const* time;
        float gap_above;
    };
    // A gap of 10 starts a new group and a gap of 3 continues one. "four" changes the sender,
    // "five" the time, and "six" both.
    Line const lines[] = {{"one", false, "A", 10}, {"two", false, "A", 3},  {"three", false, "A", 3},
                          {"four", true, "A", 10}, {"five", true, "B", 10}, {"six", false, "A", 10}};
    for (auto const& line : lines)
        record("Kit", line.text, line.outgoing, line.time);
    open({"social-whisper", 0});

    constexpr float bubble_height = 34;
    auto const viewport = window().bounds("conversation-viewport");
    for (std::uint64_t number = 1; number < std::size(lines); ++number) {
        auto const& line = lines[number];
        SCOPED_TRACE(line.text);
        // A row's height includes the gap above its bubble: "two" is 3 + 34 = 37 high, "four" is
        // 10 + 34 = 44. A time heading isn't part of it, since "five" has the same height as
        // "four".
        EXPECT_EQ(window().bounds({"conversation-line", number}).h, line.gap_above + bubble_height);
        EXPECT_EQ(window().text_bounds(line.text).x > viewport.center().x, line.outgoing);
    }
    EXPECT_THAT(window().read("conversation-scroll"), EndsWith("two | three | four | B | five | A | six"));
    window().wheel("conversation-scroll", -500);
    EXPECT_THAT(window().read("conversation-scroll"), testing::StartsWith("A | one | two"));
}

TEST_F(SocialPanel, SlidesToAConversationAndBack)
{
    chat(FriendsSnapshot{{{.name = "Kit#2", .presence = Available}}});
    // `rest` is measured once, when the lambda is created, so later calls return how far the strip
    // has moved from the lists.
    auto const offset = [this, rest = window().bounds("social-panes").x] {
        return window().bounds("social-panes").x - rest;
    };

    window().click({"social-friend", 0});
    window().advance(130ms);
    EXPECT_NEAR(offset(), -200, 1);
    // Typed halfway through the slide, the text must already reach the whisper input. The message
    // goes to the full name "Kit#2", although the pane shows "Kit".
    window().type("hi");
    window().advance(130ms);
    EXPECT_EQ(offset(), -400);
    EXPECT_EQ(window().read("conversation-viewport"), "No messages with Kit yet.");

    window().key("enter");
    auto const sent = worker().take<SessionCommand::Whisper>();
    EXPECT_EQ(sent.at(0).peer + ": " + sent.at(0).text, "Kit#2: hi");

    window().click("conversation-back");
    window().advance(130ms);
    EXPECT_NEAR(offset(), -200, 1);
    // Halfway back, the conversation no longer takes keys and the composer doesn't take them yet,
    // so this text must be sent neither as a whisper nor as chat.
    window().type("lost");
    window().key("enter");
    window().advance(130ms);
    EXPECT_EQ(offset(), 0);
    EXPECT_FALSE(window().has("conversation-back"));
    EXPECT_THAT(worker().take<SessionCommand::Whisper>(), IsEmpty());
    EXPECT_THAT(worker().take<SessionCommand::SendChat>(), IsEmpty());
}

TEST_F(SocialPanel, RowUnderThePointerStaysInPlaceWhenTheListChanges)
{
    auto const befriend = [this](std::vector<std::pair<std::string, sc2::PresenceKind>> const& people) {
        FriendsSnapshot friends;
        for (auto const& [name, presence] : people)
            friends.friends.push_back({.name = name, .presence = presence, .target = {WhisperTarget::Name{name}}});
        chat(friends);
    };
    struct Case {
        char const* name;
        std::function<void()> change;
    };
    // The list starts as Bo, Kit, Abe. Sorting at once would move Kit in these cases: Abe coming
    // online would push the row down, removing Bo would pull it up, and a whisper would add a
    // group above or move a friend into it.
    Case const cases[] = {
        {"a friend comes online",
         [&] {
             befriend({{"Abe", Available}, {"Bo", Available}, {"Kit", Available}});
         }},
        {"a friend is removed",
         [&] {
             befriend({{"Abe", Offline}, {"Kit", Available}});
         }},
        {"a stranger whispers", [&] { record("Stranger", "psst"); }},
        {"the friend above whispers", [&] { record("Bo", "psst"); }},
        {"the friend under the pointer whispers", [&] { record("Kit", "psst"); }},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        social.clear();
        befriend({{"Abe", Offline}, {"Bo", Available}, {"Kit", Available}});
        // Moving the pointer off the list lets it be sorted again, so that the order kept for the
        // previous case doesn't affect where Kit is measured.
        window().hover("friends-close");
        // The point is kept as a value and not measured again after the change, because the click
        // has to land where the user was already aiming.
        auto const aim = window().text_bounds("Kit").center();
        window().move(aim);
        c.change();
        window().click(aim);
        ASSERT_TRUE(social.selected);
        EXPECT_EQ(social.selected->peer.name, "Kit");
    }
}

TEST_F(SocialPanel, ListIsSortedAgainWhenThePointerLeaves)
{
    chat(FriendsSnapshot{{{.name = "Kit", .presence = Available, .target = person_called("Kit")}}});
    window().move(window().text_bounds("Kit").center());
    chat(FriendsSnapshot{{{.name = "Bo", .presence = Available, .target = person_called("Bo")},
                          {.name = "Kit", .presence = Available, .target = person_called("Kit")}}});
    // Bo is counted at once but added below Kit, because the pointer rests on Kit's row.
    EXPECT_EQ(lists(), "▾ | FRIENDS | 2 of 2 online | Kit | Bo");
    window().hover("friends-close");
    EXPECT_EQ(lists(), "▾ | FRIENDS | 2 of 2 online | Bo | Kit");

    // FRIENDS keeps the number 1 even when there is no WHISPERS group above it.
    window().click({"social-group", 1});
    EXPECT_EQ(lists(), "▸ | FRIENDS | 2 of 2 online");
}

TEST_F(SocialPanel, ClosesByItsButtonsEscapeAndClicksOutside)
{
    auto const panel = window().bounds("friends-modal");
    // Clicks on the panel's edge and on its middle must not reach the backdrop, which would close
    // the panel.
    window().click({panel.x + 5, panel.center().y});
    window().click(panel.center());
    EXPECT_TRUE(view().shell_overlay.is_open(ShellOverlay::Social));

    std::function<void()> const ways_out[] = {
        [this] { window().click("friends-close"); },
        [this] { window().click("friends"); },
        [this] {
            window().click(toolkit::Point{300, 300});
        },
        [this] { window().key("escape"); },
    };
    for (auto const& leave : ways_out) {
        leave();
        window().advance(260ms);
        // The pointer difference prints the index of the way out that failed.
        EXPECT_FALSE(window().has("friends-modal")) << &leave - ways_out;
        EXPECT_EQ(sc2_ui().inputs.composer->text(), "");
        open_panel();
    }

    // The header of an open conversation must not cover the close button.
    record("Kit", "hi");
    open({"social-whisper", 0});
    window().click("friends-close");
    // No time has passed since the click, so the panel is still closing and not yet gone.
    EXPECT_TRUE(view().shell_overlay.closing());
}

TEST_F(SocialPanel, DoesNotCoverTheButtonsOfTheSmallestWindow)
{
    // The tall panel would start at 540 - 88 - 440 = 12. The snug one starts at 540 - 88 - 404 =
    // 48.
    window().resize(860, 540);
    EXPECT_GE(window().bounds("friends-modal").y, window().bounds("close-window").bottom());
}

} // namespace
} // namespace app

// Tests which text input has the focus, and which text each keeps. StarCraft II stands in for all three games.

#include "app/application/actions.h"
#include "app/products/sc2/actions/conversations.h"
#include "app/sessions/notices.h"
#include "app/state/overlays.h"
#include "app/testing/scripted_client.h"
#include "system/strings.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

namespace app {
namespace {

using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using toolkit::Point;

constexpr Point on_transcript{300, 300};

// Begins each test with the pointer on the composer, which focuses it. The tests act through the
// window and read the texts from the inputs themselves.
struct Inputs : testing::Test, ScriptedClient {
    Inputs()
    {
        connect();
        enter();
        window().hover("composer");
    }

    std::string const& typed() { return sc2_ui().inputs.composer->text(); }
    std::string const& filter() { return sc2_ui().inputs.roster_filter->text(); }

    void join(std::string const& name, std::uint8_t slot)
    {
        open_conversation(view(), ConversationKey::Private{name});
        confirm_join(ConversationKey::Private{name}, slot);
        window().advance(1s);
    }

    // The removal raises a warning, which Escape closes. `slot` must be the one that was given to
    // `join`.
    void be_put_out(std::uint8_t slot)
    {
        chat(sc2::chat::RemovedFromChannel{{}, slot});
        window().key("escape");
        window().advance(1s);
    }

    // Counts chat lines, not whispers, so 0 means that no line went to a channel.
    std::size_t lines_sent() { return worker().take<SessionCommand::SendChat>().size(); }

    // Lists the handles from `first` to 199: 100 gives a hundred guests, and 101 gives the same
    // list without Guest 100. The client's time and the window's time advance separately.
    void list_guests(std::uint32_t first)
    {
        std::vector<sc2::chat::MemberEntry> guests;
        for (auto handle = first; handle < 200; ++handle)
            guests.push_back(sample_member(handle, "Guest " + std::to_string(handle)));
        chat(sc2::chat::RosterUpdate{std::move(guests), true, 0});
        advance(100ms);
        window().advance(400ms);
    }
};

TEST_F(Inputs, AClosingPanelTakesNoKeys)
{
    struct Case {
        char const* name;
        std::function<void()> close;
    };
    Case const cases[] = {
        {"a click on the composer", [this] { window().click("composer"); }},
        {"Escape", [this] { window().key("escape"); }},
        {"Escape with the pointer elsewhere",
         [this] {
             window().move(on_transcript);
             window().key("escape");
         }},
        {"a notice",
         [this] {
             window().click("composer");
             advance(1s);
             show_plain_notice(view(), "STATUS", "something");
             window().key("escape");
         }},
    };
    // A whisper opens the panel that the first case closes. The whisper at the end of each case
    // opens it again for the next.
    say("/w Ilka hello");
    for (auto const& [name, close] : cases) {
        SCOPED_TRACE(name);
        window().advance(1s);
        // Removes earlier whispers, so that the count below is that of this case alone.
        worker().take<SessionCommand::Whisper>();
        close();
        // The slash is typed while the panel is still closing. If the panel took it, the composer
        // would hold "w Ilka secret", and that would go to the whole channel as chat.
        window().type("/");
        window().advance(300ms);
        window().type("w Ilka secret");
        window().key("enter");
        ASSERT_THAT(worker().take<SessionCommand::SendChat>(), IsEmpty());
        ASSERT_EQ(worker().take<SessionCommand::Whisper>().size(), 1);
    }
}

TEST_F(Inputs, TheRosterTakesFocusOnlyFromAPointerThatMovesOntoIt)
{
    // Both ways leave the pointer resting where the panel's close button was. What appears under
    // it there must not take the focus, so the text typed next belongs to the composer.
    std::function<void()> const ways_to_close[] = {
        [this] {
            window().hover("friends-close");
            window().key("escape");
        },
        [this] { window().click("friends-close"); },
    };
    for (auto const& close : ways_to_close) {
        SCOPED_TRACE(&close - ways_to_close);
        say("/w Ilka hello");
        window().advance(1s);
        close();
        advance(1s);
        window().advance(1s);
        window().type("hello all");
        ASSERT_EQ(typed(), "hello all");
        // Sends the line, so that the composer is empty for the next round.
        window().key("enter");
    }

    // Now the pointer really moves from the transcript onto the roster, and the empty composer
    // doesn't hold on to the focus.
    window().move(on_transcript);
    window().hover("roster-scroll");
    window().type("il");
    EXPECT_EQ(filter(), "il");
}

TEST_F(Inputs, UndoDoesNotRestoreTextFromAnotherTab)
{
    struct Case {
        char const* name;
        std::function<void()> leave;
    };
    // Each of these ways leaves Den and ends in General.
    Case const ways_to_general[] = {
        {"a closed tab",
         [this] {
             window().click({"close-channel-tab", selected_tab().tab_id});
         }},
        {"a removal",
         [this] {
             chat(sc2::chat::RemovedFromChannel{{}, 1});
             close_warning(view());
         }},
        {"another tab", [this] { select_tab(view(), 0); }},
    };
    for (auto const& [name, leave] : ways_to_general) {
        SCOPED_TRACE(name);
        join("Den", 1);
        // Puts text into both inputs while Den is in view, so that each has something to undo.
        window().click("roster-header");
        window().type("il");
        window().click("composer");
        window().type("for Den");
        leave();
        window().advance(1s);
        ASSERT_EQ(selected_tab().title, "General");
        // Undo works on the input that has the focus, so it is tried in both. The joined texts are
        // empty only if neither input brought anything back.
        for (auto const* input : {"composer", "roster-header"}) {
            window().click(input);
            window().key("ctrl-z");
        }
        ASSERT_EQ(typed() + filter(), "");
    }
}

TEST_F(Inputs, EachTabKeepsItsDraft)
{
    window().type("for General");
    join("Den", 1);
    window().type("for Den");
    join("Pit", 2);
    window().type("for Pit");
    // Selecting the whole line must not cost the tab its draft.
    window().key("ctrl-a"); // To copy the line, say.
    for (auto const& [tab, draft] : {std::pair{0, "for General"}, {1, "for Den"}}) {
        select_tab(view(), tab);
        window().frame();
        EXPECT_EQ(typed(), draft);
    }

    // Den is in view when the user is removed from it, so another tab is selected. Den's draft has
    // no tab to return to and is shown as not sent.
    be_put_out(1);
    ASSERT_EQ(selected_tab().title, "Pit");
    EXPECT_EQ(typed(), "") << "the draft returns only when the user picks Pit";
    window().key("enter");
    EXPECT_EQ(typed(), "for Pit");
    EXPECT_TRUE(window().shows("Not sent to Den: for Den"));
}

TEST_F(Inputs, DraftsAreDeletedWhenAnotherAccountSignsIn)
{
    window().type("for General");
    join("Den", 1);
    window().type("for Den");
    // Another account id signs in. Both tabs had a draft, so both are looked at.
    connect({"S2"}, account_id + 1);
    for (std::size_t const tab : {0, 1}) {
        select_tab(view(), tab);
        window().frame();
        EXPECT_EQ(typed(), "");
    }
}

TEST_F(Inputs, TypingFocusesTheComposer)
{
    join("Den", 1);
    // Moves the pointer off the composer, so that typing alone has to bring the focus back.
    window().move(on_transcript);
    window().click_text("GENERAL");
    window().type("hello");
    EXPECT_EQ(typed(), "hello");
    window().key("enter");
    EXPECT_EQ(worker().take<SessionCommand::SendChat>().at(0).audience, selected_tab().audience());
}

TEST_F(Inputs, ALineThatCannotBeSentNowStaysSelected)
{
    // After this the session isn't connected, so `send_composed` returns false and the line stays
    // in the composer.
    report(session::ClientEvent::Failed{"the line broke"});
    for (auto const* const line : {"hello", "hello again"}) { // The second line replaces the first.
        window().type(line);
        window().key("enter");
        window().frame();
        EXPECT_TRUE(window().shows(fmt::format("Not sent to General: {}", line)));
    }
    connect();
    // The line is still there after the new connection, so Enter sends it without typing it again.
    window().key("enter");
    EXPECT_EQ(worker().take<SessionCommand::SendChat>().at(0).text, "hello again");
    EXPECT_EQ(typed(), "");

    window().type("hello again"); // A new line, which is kept as a draft.
    // The line now has the same text as the one reported earlier and is selected as well, yet it
    // must be kept, because it was typed after that one had been sent.
    window().key("ctrl-a");
    join("Den", 1);
    select_tab(view(), 0);
    EXPECT_EQ(typed(), "hello again");
}

TEST_F(Inputs, ALineReportedAsNotSentIsNoDraft)
{
    join("Den", 1);
    report(session::ClientEvent::Failed{"the line broke"});
    window().type("hello");
    window().key("enter");
    // Goes to General and back to Den, so a draft kept in either tab would show up.
    for (std::size_t const tab : {0, 1}) {
        select_tab(view(), tab);
        window().frame();
        EXPECT_EQ(typed(), "");
    }
    window().type("hello"); // The same text again is a new line.
    // Ends in Den, where the line was typed.
    for (std::size_t const tab : {0, 1})
        select_tab(view(), tab);
    EXPECT_EQ(typed(), "hello");
}

TEST_F(Inputs, ASmallMovementDuringAClickOnATabIsNoDrag)
{
    join("Den", 1);
    auto const general = window().middle_of({"channel-tab", sc2_ui().tabs.open.at(0).tab_id});
    // Six units are still a click, so General is selected. The line must go to slot 0 and not to
    // Den's slot 1.
    window().drag(general, {general.x + 6, general.y});
    say("hello, all");
    EXPECT_EQ(worker().take<SessionCommand::SendChat>().at(0).slot, 0);
}

TEST_F(Inputs, TheMenuPastesIntoTheComposerAndClosesWhenTheUserTypes)
{
    // Installs the menus; the Paste item clicked below is one of theirs.
    install_application_actions();
    desktop().clipboard = "pasted";
    window().type("old ");
    window().key("f10");
    window().click_text("Paste");
    // Opens the menu again, so that the typing that follows has a menu to close.
    window().key("f10");
    window().type(" new");
    EXPECT_EQ(typed(), "old pasted new");
    EXPECT_FALSE(window().has("menu"));
}

TEST_F(Inputs, AClosingPanelCanBeReopened)
{
    say("/w Ilka hello");
    window().advance(1s);
    window().key("escape");
    // No time passes between Escape and this click, so it meets a panel that is still closing.
    window().click("friends");
    window().advance(1s);
    EXPECT_TRUE(view().shell_overlay.is_open(ShellOverlay::Social));
    // The reopened panel has the keys, so neither the text nor Enter may produce a chat line.
    window().type("a secret");
    window().key("enter");
    EXPECT_EQ(lines_sent(), 0);
}

TEST_F(Inputs, EditingKeysFocusTheComposer)
{
    desktop().clipboard = "pasted";
    // Keys separated by a space are pressed in turn. "left delete" moves the caret from 3 to 2 and
    // then deletes the "d", which leaves "ol".
    std::pair<std::string_view, std::string_view> const cases[] = {
        {"backspace", "ol"}, {"ctrl-v", "oldpasted"}, {"ctrl-a backspace", ""}, {"left delete", "ol"}};
    for (auto const& [keys, left] : cases) {
        SCOPED_TRACE(keys);
        sc2_ui().inputs.composer->reset("old");
        sc2_ui().inputs.composer->state.set_caret(3);
        // Takes the focus from the composer. The first key must then both focus it and do its own
        // work, or Backspace would leave "old".
        window().click(on_transcript);
        ASSERT_EQ(sc2_ui().inputs.role(), InputRole::None);
        for (auto const key : strings::split(keys, ' '))
            window().key(key);
        EXPECT_EQ(typed(), left);
    }
}

TEST_F(Inputs, AComposerWithTextLosesFocusToAClickOrEscapeOnly)
{
    window().type("half");
    window().move(on_transcript);
    window().type(" a");
    // The composer holds text, so hovering over the roster doesn't move the focus, and " line" is
    // added to the same text.
    window().hover("roster-scroll");
    window().type(" line");
    EXPECT_EQ(typed(), "half a line");

    // A press focuses the filter regardless of what the composer holds.
    window().click("roster-scroll");
    window().type("il");
    EXPECT_EQ(filter(), "il");

    for (auto const& take : {std::function<void()>([this] { window().click(on_transcript); }),
                             std::function<void()>([this] { window().key("escape"); })}) {
        // The composer still holds the line, so moving the pointer away wouldn't take its focus. A
        // change of role therefore comes from `take`.
        window().hover("composer");
        take();
        EXPECT_EQ(sc2_ui().inputs.role(), InputRole::None);
    }
}

TEST_F(Inputs, FocusStaysWhileTheMouseButtonIsDown)
{
    window().type("copy me");
    auto const box = window().bounds("composer");
    Point const past_the_edge{box.x - 8, box.center().y};
    // The drag ends 8 units to the left of the box. The copy succeeds only if the composer keeps
    // its focus and selection when the pointer leaves it.
    window().drag(box.center(), past_the_edge);
    window().key("ctrl-c");
    EXPECT_EQ(desktop().clipboard, "copy me");

    auto const roster = window().bounds("roster-scroll").center();
    // The button stays down from here on, and `as_roster` ignores moves with the left button held.
    window().press(on_transcript);
    window().move(roster);
    window().type("il");
    EXPECT_EQ(filter(), "");
}

TEST_F(Inputs, HoveringTheScrollbarCountsAsHoveringTheRoster)
{
    list_guests(100);
    window().hover("roster-scroll");
    window().wheel("roster-scroll", 1);
    // The new list lacks Guest 100, but the roster goes on showing that name while it is hovered.
    // The name is still there after a second on the scrollbar's thumb, so the thumb counts as part
    // of the roster.
    list_guests(101);
    window().hover("scrollbar-thumb");
    window().advance(1s);
    EXPECT_THAT(window().read("roster-scroll"), HasSubstr("Guest 100"));
    window().type("g");
    EXPECT_EQ(filter(), "g");

    // Once the pointer has left, the roster catches up with the new list and the name disappears.
    window().move(on_transcript);
    advance(100ms);
    window().advance(1s);
    EXPECT_THAT(window().read("roster-scroll"), Not(HasSubstr("Guest 100")));
}

TEST_F(Inputs, TextFromAnInputMethodGoesToTheSameInputAsTypedKeys)
{
    // All three ways write the same text, 지금. The second commits it in two parts, 지 and 금, with
    // unfinished text before each.
    std::function<void()> const ways_to_write[] = {
        [this] { window().commit("지금"); },
        [this] {
            for (auto const* const unfinished : {"ㅈ", "지"})
                window().compose(unfinished);
            window().commit("지");
            window().compose("ㄱ");
            window().commit("금");
        },
        [this] {
            window().compose("지", "w");
            window().commit("지금");
        },
    };
    // Has the same name but is another person, so the name doesn't settle who is meant. The line
    // then stays in the composer, where `write` continues it.
    auto namesake = sample_member(51, "Juniper");
    namesake.person = person_called("somebody else");
    chat(sc2::chat::RosterUpdate{{sample_member(50, "Juniper"), namesake}, true, 0});
    for (auto const& write : ways_to_write) {
        SCOPED_TRACE(&write - ways_to_write);
        say("/w Juniper "); // Two members have this name.
        write();
        EXPECT_EQ(typed(), "/w Juniper 지금");

        sc2_ui().inputs.composer->clear();
        window().click("roster-header");
        // A slash begins a command, so it goes to the composer even though the filter was clicked,
        // and the text after it must follow.
        window().commit("/");
        write();
        EXPECT_EQ(typed(), "/지금");
        sc2_ui().inputs.composer->clear();

        say("/whisper Juniper"); // There is no such command.
        write();
        window().key("enter");
        // An unknown command isn't chat, so the line must not reach the channel.
        EXPECT_EQ(lines_sent(), 0);
    }
}

} // namespace
} // namespace app

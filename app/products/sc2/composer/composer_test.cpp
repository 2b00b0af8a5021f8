/*
 * Drives the composer through the window, as a user would, and checks what reaches the worker,
 * what stays in the input and what the window shows. Events sent between key presses stand for a
 * roster, party or connection that changes while the user types. Many tests verify that a line
 * never goes to a recipient other than the one intended, and that a line that can't be sent isn't
 * lost.
 */
#include "app/products/sc2/actions/conversations.h"
#include "app/sessions/notices.h"
#include "app/state/overlays.h"
#include "app/testing/scripted_client.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;
using Key = ConversationKey;

// Starts connected, in the chat, with the pointer on the composer, which gives it the focus.
struct Composer : testing::Test, ScriptedClient {
    Composer()
    {
        connect();
        enter();
        window().hover("composer");
    }

    /// Returns the lines sent since the last call, each preceded by its slot.
    std::vector<std::string> sent()
    {
        std::vector<std::string> lines;
        for (auto const& line : worker().take<SessionCommand::SendChat>())
            lines.push_back(std::to_string(line.slot) + " " + line.text);
        return lines;
    }

    // Clears the input first, since a refused line would otherwise still be there.
    void submit(std::string_view line)
    {
        sc2_ui().inputs.composer->clear();
        say(line);
    }

    // Each call sends a complete snapshot, so the names of earlier calls have to be repeated to
    // stay in the list.
    void befriend(std::vector<std::string> const& names)
    {
        sc2::chat::FriendsSnapshot snapshot;
        for (auto const& name : names)
            snapshot.friends.push_back(
                {.name = name, .presence = sc2::PresenceKind::Available, .target = person_called(name)});
        chat(snapshot);
    }

    /// Returns the name of the person whose whisper conversation is open.
    std::string open_peer()
    {
        auto const* const open = view().sc2_session().social.selected;
        return open ? open->peer.name : "";
    }

    std::string const& typed() { return sc2_ui().inputs.composer->text(); }
    std::string last_line() { return transcript_lines(selected_tab()).back(); }
    bool popup_is_there() { return window().has("join-command-popup"); }
};

TEST_F(Composer, SendsPlainLinesAndRefusesUnknownCommands)
{
    for (auto const* line : {"  hello  ", "/", "/ shrug", "   "})
        submit(line);
    // White space around a line is trimmed. A "/" with no word attached is ordinary text. The
    // blank line isn't sent and stays in the input.
    EXPECT_THAT(sent(), ElementsAre("0 hello", "0 /", "0 / shrug"));
    EXPECT_EQ(typed(), "   ");

    submit("/dance @nobody");
    EXPECT_TRUE(window().shows("/dance is not a command. The commands are /join, /w, and /p."));
    // The refused line is kept in the transcript.
    EXPECT_THAT(last_line(), EndsWith("Not sent: /dance @nobody"));
    EXPECT_THAT(sent(), IsEmpty());
}

TEST_F(Composer, ALineThatCannotBeSentStaysInTheComposer)
{
    submit("/p anyone?");
    EXPECT_TRUE(window().shows("You are not in a party."));

    open_conversation(view(), Key::Private{"Den"});
    // The join is not confirmed yet, so the channel can't take lines.
    submit("not joined yet");
    EXPECT_EQ(typed(), "not joined yet");

    confirm_join(Key::Private{"Den"}, 1);
    confirm_join(Key::Party{}, sc2::chat::party_slot);
    // With the worker gone, neither a channel line nor a party line may be cleared as if it had
    // been sent.
    worker().end();
    for (auto const* line : {"the worker is gone", "/p so it is"}) {
        submit(line);
        EXPECT_EQ(typed(), line);
    }
}

TEST_F(Composer, ReportsARefusedLineInTheTabInView)
{
    using Refused = session::ClientEvent::LineRefused;
    open_conversation(view(), Key::Private{"Den"});
    // Den is selected while the refusal concerns General, so the message has to name the channel.
    report(Refused{"hello", {Key::general().text(), "General"}});
    window().frame();
    EXPECT_TRUE(window().shows("Not sent to General: hello"));
}

TEST_F(Composer, OverlongLinesAndWhispersStayInTheInput)
{
    auto const submit_pasted = [this](std::string const& line) {
        sc2_ui().inputs.composer->set_text(line);
        window().key("enter");
    };
    std::string longest;
    // Each "é" takes two bytes, so this line has 255 characters but 510 bytes. That it is sent
    // shows that the limit counts characters.
    for (int count = 0; count < 255; ++count)
        longest += "é";

    submit_pasted(longest);
    submit_pasted(longest + "!");
    EXPECT_THAT(sent(), ElementsAre("0 " + longest));
    EXPECT_EQ(typed(), longest + "!");
    EXPECT_THAT(last_line(), EndsWith("Messages can have at most 255 characters."));

    // The limit applies to the message without "/w ilka ". After the notice is closed, one
    // backspace makes the kept message short enough to send.
    submit_pasted("/w ilka " + longest + "!");
    EXPECT_THAT(worker().take<SessionCommand::Whisper>(), IsEmpty());
    EXPECT_TRUE(window().shows("Messages can have at most 255 characters."));
    window().click("channel-error-close");
    advance(300ms);
    window().key("backspace");
    window().key("enter");
    EXPECT_EQ(worker().take<SessionCommand::Whisper>().at(0).text, longest);
}

TEST_F(Composer, OverlongLinesHaveNoHighlightedMentions)
{
    auto const highlights_with = [this](std::size_t count) {
        std::string line;
        while (count-- > 0)
            line += "@a ";
        sc2_ui().inputs.composer->set_text(line);
        window().frame();
        return sc2_ui().inputs.composer->highlights.size();
    };
    // "@a " has three characters: 85 of them make exactly 255, the longest line allowed, and 86
    // make 258.
    EXPECT_EQ(highlights_with(85), 85u);
    EXPECT_EQ(highlights_with(86), 0u);
}

TEST_F(Composer, UndoDoesNotRestoreTheDraftOfAnotherTab)
{
    window().type("for General");
    open_conversation(view(), Key::Private{"Den"});
    window().type("for Den");
    // Both drafts were typed into the same composer, so the undo steps of Den must not act on the
    // draft of General.
    select_tab(view(), 0);
    window().key("ctrl-z");
    EXPECT_EQ(typed(), "for General");
}

TEST_F(Composer, PopupKeysCompleteAndJoinAChannel)
{
    window().click("add-channel");
    EXPECT_EQ(typed(), "/join ");
    window().type("pr");
    // The rows are Practice League, Protoss Strategy and the one for a new channel. From the
    // first, "up" wraps to the last, and a second "up" reaches Protoss Strategy.
    window().key("up");
    window().key("up");
    window().key("tab");
    EXPECT_EQ(typed(), "/join Protoss Strategy ");
    window().key("enter");

    EXPECT_EQ(worker().take<SessionCommand::Join>().at(0).key, Key(Key::Public{1030}));
    EXPECT_EQ(selected_tab().title, "Protoss Strategy");
    EXPECT_EQ(sc2_ui().tabs.open[0].draft, "");
    // The popup is still fading out here. The fade takes 160 ms, so it is over after 200 ms.
    EXPECT_TRUE(popup_is_there());
    advance(200ms);
    EXPECT_FALSE(popup_is_there());
}

TEST_F(Composer, ExactNameOfAnOpenTabWinsOverPartialMatches)
{
    chat(sc2::chat::ClubDetails{.club_id = 7, .name = "War Council", .from_membership_list = true});
    std::uint8_t slot = 1;
    // "Practice" is also the beginning of Practice League, and the club is open and one of the
    // user's own groups. In both cases the join must select the existing tab.
    for (auto const& [name, key] :
         {std::pair{"Practice", Key(Key::Private{"Practice"})}, {"War Council", Key::Club{7}}}) {
        open_conversation(view(), key);
        confirm_join(key, slot++);
        select_tab(view(), 0);
        submit(std::string("/join ") + name);
        EXPECT_EQ(selected_tab().key, key);
    }
}

TEST_F(Composer, AClickOnTheLastRowCreatesTheChannel)
{
    window().type("/join pr");
    // Gives the popup time to finish opening before the click.
    advance(200ms);
    window().click_text("Create channel");
    EXPECT_EQ(worker().take<SessionCommand::Join>().at(0).key, Key(Key::Private{"pr"}));
}

TEST_F(Composer, ClickOnThePopupHitsTheIntendedPersonAfterTheListChanged)
{
    befriend({"Dot", "Kit"});
    window().type("/w ");
    window().advance(200ms);
    auto const aim = window().text_bounds("Dot").center();
    window().move(aim);
    // Jo joins the list after the pointer has been aimed at Dot. The click must still choose Dot,
    // whichever row the new list would put there.
    befriend({"Dot", "Jo", "Kit"});
    window().click(aim);
    EXPECT_EQ(open_peer(), "Dot");
}

TEST_F(Composer, PressAndReleaseOnDifferentPopupRowsChooseNobody)
{
    befriend({"Dot", "Kit"});
    window().type("/w dot");
    window().advance(200ms);
    auto const only_row = window().text_bounds("Dot").center();
    window().press(only_row);
    // Replaces the only row between press and release, so the button comes up over Kit. Neither
    // person may be chosen.
    sc2_ui().inputs.composer->set_text("/w kit");
    window().frame();
    window().release(only_row);
    EXPECT_EQ(open_peer(), "");
}

TEST_F(Composer, DismissedPopupReturnsOnlyAfterAnEdit)
{
    window().type("/join pr");
    window().key("escape");
    // Moves only the cursor, which is not an edit, so the popup stays hidden. The backspace below
    // changes the text and brings it back.
    window().key("left");
    advance(200ms);
    EXPECT_FALSE(popup_is_there());
    window().key("backspace");
    EXPECT_TRUE(popup_is_there());

    window().click("friends");
    advance(200ms);
    EXPECT_FALSE(popup_is_there());
    // The click that closed the popup must not have chosen one of its rows.
    EXPECT_THAT(worker().take<SessionCommand::Join>(), IsEmpty());
}

TEST_F(Composer, CompletesAMentionInTheMiddleOfALine)
{
    window().type("ask @il!");
    window().key("backspace");
    window().type(" now");
    // Four steps pass over " now" and put the cursor right behind "@il".
    for (int step = 0; step < 4; ++step)
        window().key("left");
    window().key("tab");
    // Typed without a leading space: the completion adds one after the name and leaves the rest of
    // the line alone.
    window().type("and me");
    EXPECT_EQ(typed(), "ask @Ilka and me now");
}

TEST_F(Composer, AWhisperOpensItsConversationAndIsSentThere)
{
    submit("/w ilka see you at eight");
    auto const whisper = worker().take<SessionCommand::Whisper>().at(0);
    // The typed "ilka" is resolved to the full name and its target before the whisper is sent.
    EXPECT_EQ(whisper.peer, "Ilka#77");
    EXPECT_EQ(whisper.text, "see you at eight");
    EXPECT_TRUE(whisper.target == person_called("Ilka#77"));
    EXPECT_TRUE(view().shell_overlay.is_open(ShellOverlay::Social));

    // From here on the conversation's own input is used, so no "/w" is needed.
    view().sc2_session().social.whisper_input->set_text("or nine");
    window().key("enter");
    EXPECT_EQ(worker().take<SessionCommand::Whisper>().at(0).text, "or nine");
    window().key("escape");
    advance(300ms);
    EXPECT_FALSE(view().shell_overlay.present());
}

TEST_F(Composer, ChoosingAPersonSendsTheTypedMessageWithoutPartsOfTheName)
{
    chat(sc2::chat::FriendsSnapshot{{{.name = "Big Bo", .target = person_called("Big Bo")}}});
    confirm_join(Key::general(), 0, {sample_member(3, "Big"), sample_member(4, "Dot#1"), sample_member(5, "Dot#2")});
    auto const& social = view().sc2_session().social;
    // "big b" is an unfinished "Big Bo". The "b" is part of the name and must not be sent as a
    // message.
    submit("/w big b");
    EXPECT_EQ(social.selected->peer.name, "Big Bo");
    EXPECT_EQ(social.whisper_input->text(), "");
    window().key("escape");
    advance(300ms);

    window().type("/w dot hello");
    // "dot" fits two people, so no row is highlighted at first: "down" takes the first row and
    // "up", further below, the last. Completing the name keeps the message "hello".
    window().key("down");
    window().key("tab");
    EXPECT_EQ(typed(), "/w Dot#1 hello");
    submit("/w dot hello");
    window().key("up");
    window().key("enter");
    EXPECT_EQ(social.selected->peer.name, "Dot#2");
    EXPECT_EQ(worker().take<SessionCommand::Whisper>().at(0).text, "hello");
}

TEST_F(Composer, WhisperGoesToThePersonWhoMatchedWhenTheNameWasTyped)
{
    confirm_join(Key::general(), 0, {sample_member(3, "Dottie")});
    window().type("/w dot hi");
    // Dot is now an exact match, but the name was typed when only Dottie fitted, and that choice
    // holds.
    confirm_join(Key::general(), 0, {sample_member(3, "Dottie"), sample_member(4, "Dot")});
    window().key("enter");
    EXPECT_EQ(worker().take<SessionCommand::Whisper>().at(0).peer, "Dottie");
}

TEST_F(Composer, AmbiguousWhisperIsNotSentEvenIfOneNamesakeLeaves)
{
    // The second pass runs in the conversation that the "/w Ilka" at the end of the first one
    // opens, so the line is typed into the whisper input instead of the composer.
    for (bool const in_a_conversation : {false, true}) {
        SCOPED_TRACE(in_a_conversation);
        confirm_join(Key::general(), 0, {sample_member(4, "Dot#1"), sample_member(5, "Dot#2")});
        window().type("/w Dot ");
        // Only one Dot is left, but the name has not been retyped, so it stays ambiguous.
        confirm_join(Key::general(), 0, {sample_member(4, "Dot#1")});
        window().type("secret");
        window().key("enter");
        EXPECT_THAT(worker().take<SessionCommand::Whisper>(), IsEmpty());
        submit("/w Ilka");
    }
}

TEST_F(Composer, PartyModeSendsToThePartyUntilItIsLeft)
{
    confirm_join(Key::Party{}, sc2::chat::party_slot, {sample_member(2, "Ilka")});
    EXPECT_EQ(window().read("party-strip"), "PARTY | ♦ | + | 2 / 4 | QUEUE");

    // "/p once" sends a single line. "/p" alone switches to party mode, so that "twice" goes to
    // the party without a command.
    for (auto const* line : {"/p once", "/p", "twice"})
        submit(line);
    EXPECT_TRUE(window().shows("Message your party"));
    // Escape leaves party mode, and so does the click on the party token further below.
    window().key("escape");
    submit("all");
    submit("/p");
    window().click("composer-party-token");
    submit("again");
    EXPECT_THAT(sent(), ElementsAre("255 once", "255 twice", "0 all", "0 again"));
}

TEST_F(Composer, LineForAnEndedPartyIsNotSentToTheChannel)
{
    confirm_join(Key::Party{}, sc2::chat::party_slot);
    submit("/p");
    window().type("between");
    // The party ends in the middle of a line. Neither the part already typed nor the part that
    // follows may fall through to General, and both are reported.
    chat(sc2::chat::RemovedFromChannel{{}, sc2::chat::party_slot});
    window().type(" us");
    window().key("enter");
    window().frame();
    EXPECT_THAT(sent(), IsEmpty());
    EXPECT_TRUE(window().shows("Not sent to Party: between"));
    EXPECT_TRUE(window().shows("Not sent to Party: us"));
}

TEST_F(Composer, UnfinishedPartyCommandIsNotSentToTheNextParty)
{
    confirm_join(Key::Party{1}, sc2::chat::party_slot);
    window().type("/p between us");
    // Another party takes the place of the first while the command is unfinished. The text moves
    // from the composer to the transcript, so Enter can't send it to people it wasn't meant for.
    confirm_join(Key::Party{2}, sc2::chat::party_slot);
    window().frame();
    EXPECT_EQ(typed(), "");
    EXPECT_THAT(last_line(), EndsWith("Not sent: /p between us"));
    window().type(", forever");
    window().key("enter");
    EXPECT_THAT(sent(), IsEmpty()) << "the line must not go to the channel either";
}

TEST_F(Composer, PointerMovesFocusBetweenComposerAndRoster)
{
    window().hover("roster-scroll");
    // With the pointer over the roster, typing goes to its filter and leaves one row.
    window().type("mi");
    EXPECT_EQ(selected_tab().roster.rows.size(), 1);
    window().key("escape");
    // Each key starts from the selection left by the one before. Member 2 is in the first row and
    // member 1 in the last, and "up" without a selection picks the last.
    for (auto const& [key, member_id] : {std::pair{"up", 1}, {"home", 2}, {"pagedown", 1}, {"pageup", 2}, {"end", 1}}) {
        window().key(key);
        EXPECT_EQ(selected_tab().roster.selection, member_id) << key;
    }
    window().key("escape");
    EXPECT_EQ(sc2_ui().inputs.role(), InputRole::None);
    EXPECT_EQ(sc2_ui().inputs.roster_filter->text(), "");

    window().hover("composer");
    // The "@" opens the popup, which keeps the focus in the composer when the pointer moves away.
    window().type("hi @");
    window().hover("roster-scroll");
    window().type("i");
    EXPECT_EQ(typed(), "hi @i") << "the composer keeps focus while its popup is open";
}

TEST_F(Composer, DialogsDoNotTakeFocusFromTheComposer)
{
    // None of the notices, nor a failure of another game, may interrupt typing, so the three
    // letters have to arrive in one piece.
    view().sc2_session().status.set_modal_open(true);
    report(session::ClientEvent::Failed{"another game"}, ProductKind::Warcraft3);
    window().type("a");
    show_plain_notice(view(), "STATUS", "above the chat");
    window().type("b");
    window().click("channel-error-close");
    report(session::ClientEvent::Failed{"stays"});
    window().type("c");
    // While the warning is visible, Enter neither sends the line nor clears it.
    window().key("enter");
    EXPECT_TRUE(view().warning_visible());
    EXPECT_EQ(typed(), "abc");
    EXPECT_THAT(sent(), IsEmpty());
}

TEST(PreviewComposer, EchoesTheLine)
{
    // Uses the preview client instead of the scripted one, so the line appears in the transcript
    // without a worker to confirm it.
    PreviewClient client("OMBRIVANTEL_PREVIEW_PICKER");
    client.enter();
    client.say("good game");
    EXPECT_THAT(transcript_lines(client.selected_tab()).back(), EndsWith("Commander: good game"));
}

} // namespace
} // namespace app

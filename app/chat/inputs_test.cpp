// Where the keys go. StarCraft II stands in for all three games.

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

constexpr Point on_transcript{300, 300}, beside_panels{60, 640};

struct Inputs : testing::Test, ScriptedClient {
    Inputs()
    {
        connect();
        enter();
        window().hover("composer");
    }

    std::string const& typed() { return sc2_ui().inputs.composer->text(); }
    std::string const& filter() { return sc2_ui().inputs.roster_filter->text(); }

    void join_den()
    {
        open_conversation(view(), ConversationKey::Private{"Den"});
        confirm_join(ConversationKey::Private{"Den"}, 1);
        window().advance(1s);
    }

    void join(std::string const& name, std::uint8_t slot)
    {
        open_conversation(view(), ConversationKey::Private{name});
        confirm_join(ConversationKey::Private{name}, slot);
        window().advance(1s);
        window().key("enter");
    }

    void be_put_out(std::uint8_t slot)
    {
        chat(sc2::chat::RemovedFromChannel{{}, slot});
        window().key("escape");
        window().advance(1s);
    }

    /// What an empty composer says.
    std::string invitation()
    {
        EXPECT_EQ(typed(), "");
        return window().read("composer");
    }

    std::size_t lines_sent() { return worker().take<SessionCommand::SendChat>().size(); }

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

TEST_F(Inputs, WhatIsClosingTakesNoKeysSoAWhisperStaysOne)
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
    say("/w Ilka hello");
    for (auto const& [name, close] : cases) {
        SCOPED_TRACE(name);
        window().advance(1s);
        worker().take<SessionCommand::Whisper>();
        close();
        window().type("/");
        window().advance(300ms);
        window().type("w Ilka secret");
        window().key("enter");
        ASSERT_THAT(worker().take<SessionCommand::SendChat>(), IsEmpty());
        ASSERT_EQ(worker().take<SessionCommand::Whisper>().size(), 1);
    }
}

TEST_F(Inputs, TheRosterThatTheFriendsPanelUncoversTakesNoKeysUntilThePointerComesAgain)
{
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
        window().key("enter");
    }

    window().move(on_transcript);
    window().hover("roster-scroll");
    window().type("il");
    EXPECT_EQ(filter(), "il");
}

TEST_F(Inputs, WhoeverGoesOnToSomebodyInTheRosterLooksThemUpButATwitchOfTheHandIsNothing)
{
    toolkit::Id const ilka{"roster-user", 2};
    struct Case {
        char const* name;
        std::function<Point()> rest_on_roster;
        std::function<void(Point)> go_on;
    };
    auto const in_small_steps = [&](Point from) {
        auto const to = window().middle_of(ilka);
        for (float part = 0; part <= 1; part += 0.125f)
            window().move({from.x + part * (to.x - from.x), from.y + part * (to.y - from.y)});
    };
    auto const with_the_wheel = [this](Point at) { window().wheel(at, 40); };
    Case const cases[] = {
        {"a panel closed above it",
         [this] {
             say("/w Ilka hello");
             window().advance(1s);
             auto const cross = window().middle_of("friends-close");
             window().click(cross);
             return cross;
         },
         in_small_steps},
        {"Enter, and a line",
         [&] {
             window().hover(ilka);
             window().key("enter");
             window().type("hello");
             window().key("enter");
             return window().middle_of(ilka);
         },
         with_the_wheel},
    };
    for (auto const& [name, rest_on_roster, go_on] : cases) {
        SCOPED_TRACE(name);
        auto const resting = rest_on_roster();
        advance(1s);
        window().advance(1s);
        window().move({resting.x - 5, resting.y + 5});
        window().type("to all");
        ASSERT_EQ(typed(), "to all");
        window().key("enter");
        go_on(resting);
        window().type("il");
        ASSERT_EQ(filter(), "il");
        window().key("escape");
        window().move(on_transcript);
    }
}

TEST_F(Inputs, UndoEndsWithTheTabHoweverThatGoes)
{
    struct Case {
        char const* name;
        std::function<void()> leave;
    };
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
        join_den();
        window().click("roster-header");
        window().type("il");
        window().click("composer");
        window().type("for Den");
        leave();
        window().advance(1s);
        ASSERT_EQ(selected_tab().title, "General");
        for (auto const* input : {"composer", "roster-header"}) {
            window().click(input);
            window().key("ctrl-z");
        }
        ASSERT_EQ(typed() + filter(), "");
    }
}

TEST_F(Inputs, EachTabsDraftOutlivesWhatTheComposerHoldsForAnother)
{
    window().type("for General");
    join("Den", 1);
    window().type("for Den");
    join("Pit", 2);
    window().type("for Pit");
    be_put_out(2);
    be_put_out(1);
    ASSERT_EQ(selected_tab().title, "General");
    EXPECT_TRUE(window().shows("Not sent to Den: for Den"));
    EXPECT_EQ(typed(), "for Pit");
    window().click({"channel-tab", selected_tab().tab_id});
    EXPECT_TRUE(window().shows("Not sent to Pit: for Pit"));
    EXPECT_EQ(typed(), "for General");
}

TEST_F(Inputs, TheNextAccountFindsNoDrafts)
{
    window().type("for General");
    join("Den", 1);
    window().type("for Den");
    connect({"S2"}, account_id + 1);
    for (std::size_t const tab : {0, 1}) {
        select_tab(view(), tab);
        window().frame();
        EXPECT_EQ(typed(), "");
    }
}

TEST_F(Inputs, ALineIsSentAfterAQuickGlanceAtTheRosterOrAPasteInPlaceOfACutOne)
{
    window().type("hello");
    window().click("roster-header");
    window().type("il");
    window().key("enter");
    window().key("enter");
    EXPECT_EQ(lines_sent(), 1);

    window().key("escape");
    window().type("cu");
    window().move(on_transcript);
    window().hover("composer");
    window().type("t");
    window().key("backspace");
    desktop().clipboard = "pasted";
    window().key("ctrl-v");
    window().key("enter");
    EXPECT_EQ(lines_sent(), 1);
}

TEST_F(Inputs, AWhisperInBetweenLeavesADraftToBeTypedOn)
{
    window().type("half ");
    overlays::open_overlay(view(), ShellOverlay::Social);
    view().sc2_session().social.open_conversation({"Ilka"}, window().window(), view().now());
    window().advance(1s);
    window().type("hi");
    window().key("enter");
    window().key("escape");
    window().type("a line");
    EXPECT_EQ(typed(), "half a line");
}

TEST_F(Inputs, ThePointerNeedNotLeaveAComposerThatHasComeToLieUnderIt)
{
    auto const place = window().bounds("composer").center();
    overlays::show_games_list(view());
    window().advance(3s);
    window().move(place);
    window().key("1");
    window().advance(3s);
    window().move({place.x + 1, place.y});
    window().key("enter");
    EXPECT_EQ(window().window().focused(), sc2_ui().inputs.composer->focus_handle());
}

TEST_F(Inputs, ALetterThatNoInputHearsBeginsALineInTheComposer)
{
    join("Den", 1);
    window().move(on_transcript);
    window().click_text("GENERAL");
    window().type("hello");
    EXPECT_EQ(typed(), "hello");
    window().key("enter");
    EXPECT_EQ(worker().take<SessionCommand::SendChat>().at(0).audience, selected_tab().audience());

    window().type("refused");
    window().key("enter");
    report(session::ClientEvent::LineRefused{"refused", selected_tab().audience()});
    window().advance(100ms);
    EXPECT_EQ(typed(), "refused");
    window().key("escape");
    window().type("/join");
    EXPECT_EQ(typed(), "/join") << "and no letter goes with what made room";
    sc2_ui().inputs.composer->clear();

    lines_sent();
    window().click("friends");
    window().type("whoever");
    window().key("enter");
    window().frame();
    EXPECT_EQ(lines_sent(), 0) << "nobody has been picked yet";
    EXPECT_TRUE(window().shows("Not sent to General: whoever"));
}

TEST_F(Inputs, TheCommandOfThePlusIsNotTakenForALineThatCameBackBefore)
{
    window().type("nine long");
    window().key("enter");
    report(session::ClientEvent::LineRefused{"nine long", selected_tab().audience()});
    window().advance(100ms);
    window().key("enter");
    window().click("add-channel");
    window().type("Strategy");
    EXPECT_EQ(typed(), "/join Strategy");
}

TEST_F(Inputs, ACommandRightWithinALineThatWasLeftIsALineOfItsOwn)
{
    for (auto const* const begun : {"hm...", "at 9.30", "open 24/7", "how r u", "gg vs z", "o.O"}) {
        SCOPED_TRACE(begun);
        window().type(begun);
        window().type("/w Ilka a secret");
        window().key("enter");
        EXPECT_EQ(lines_sent(), 0);
        EXPECT_EQ(worker().take<SessionCommand::Whisper>().size(), 1);
        window().click("friends-close");
        window().advance(1s);
        window().key("enter");
    }
    window().type("half a line");
    window().key("left");
    window().type("/join Den");
    window().key("enter");
    window().frame();
    EXPECT_EQ(lines_sent(), 0);
    EXPECT_EQ(selected_tab().title, "Den");
    EXPECT_TRUE(window().shows("Not sent to General: half a line"));
}

TEST_F(Inputs, OthersMayBeToldOfACommandButNotGetWhatStandsBehindOne)
{
    std::pair<char const*, std::size_t> const cases[] = {
        {"half a line /p a secret", 0},
        {"/w Ilka half a line /w Tom a secret", 0},
        {"who plays Z/P?", 1},
        {"Z/P or T/P", 1},
        {"see http://example.org/a/w there", 1},
        {"see example.org/join tonight", 1},
        {"keep it b/w Ilka and me", 1},
        {"T/Z/P are all fine", 1},
        {"who wants to play? /w me first", 1},
        {"type /join Den to join us", 1},
    };
    for (auto const& [words, sent] : cases) {
        SCOPED_TRACE(words);
        window().key("enter");
        window().type(words);
        window().key("enter");
        EXPECT_EQ(lines_sent(), sent);
        EXPECT_THAT(worker().take<SessionCommand::Whisper>(), IsEmpty());
    }
    window().type("for the Den");
    window().key("enter");
    EXPECT_EQ(lines_sent(), 0) << "the user may take themselves to be there";

    window().type("/w Ilka you can come/join us");
    window().key("enter");
    EXPECT_EQ(selected_tab().title, "General");
}

TEST_F(Inputs, WordsForNobodyMakeTheNextOnesNeitherALineNorAWhisper)
{
    show_plain_notice(view(), "STATUS", "something");
    say("/w Ilka hello");
    window().key("escape");
    window().type("for all");
    window().key("escape");
    window().advance(1s);
    say("/w Ilka");
    window().type("psst");
    window().key("enter");
    auto const whispers = worker().take<SessionCommand::Whisper>();
    ASSERT_EQ(whispers.size(), 2);
    EXPECT_EQ(whispers[1].text, "psst");

    window().click("conversation-back");
    window().click("friends");
    window().move(on_transcript);
    window().hover("roster-scroll");
    window().type("a secret");
    EXPECT_EQ(filter(), "a secret");
    window().key("enter");
    window().type("and more of it");
    window().key("enter");
    EXPECT_EQ(lines_sent(), 0);
}

TEST_F(Inputs, WordsBehindACommandThatTheGamesListHasTakenAreNotSaid)
{
    overlays::show_games_list(view());
    window().advance(2s);
    window().type("/join Den");
    window().key("enter");
    window().advance(3s);
    ASSERT_TRUE(view().shell_shown());
    for (auto const* const words : {"for the Den", "and more of it"}) {
        window().key("enter");
        window().type(words);
        window().key("enter");
    }
    EXPECT_EQ(lines_sent(), 0);
    select_tab(view(), 0);
    say("hello, all");
    EXPECT_EQ(lines_sent(), 1);
}

TEST_F(Inputs, WhoeverGlancesAtAPanelInAWhisperIsNotTakenToTheChannel)
{
    std::function<void()> const glances[] = {
        [this] {
            overlays::open_settings(view());
            window().key("escape");
        },
        [this] {
            overlays::open_overlay(view(), ShellOverlay::AccountMenu);
            window().key("escape");
        },
        [this] {
            window().click("conversation-back");
            window().key("enter");
        },
    };
    for (auto const& glance : glances) {
        SCOPED_TRACE(&glance - glances);
        say("/w Ilka hello");
        window().advance(1s);
        glance();
        window().advance(1s);
        window().type("a secret");
        window().key("enter");
        EXPECT_EQ(lines_sent(), 0);
        window().key("escape");
        window().key("enter");
    }
}

TEST_F(Inputs, WhatNamesNobodyElseLeavesTheChannelAddressed)
{
    struct Case {
        char const* name;
        std::function<void()> act;
    };
    Case const cases[] = {
        {"a word that is no command", [this] { say("/afk"); }},
        {"a glance at a menu",
         [this] {
             window().click("account");
             window().click("account");
         }},
        {"a visit to the games list",
         [this] {
             window().click("account");
             window().advance(1s);
             window().click("account-games-list");
             window().advance(3s);
             window().click({"game-card", index_of(ProductKind::StarCraft2)});
             window().advance(3s);
         }},
        {"a group that was joined",
         [this] {
             chat(sc2::chat::ClubInvitation{8});
             window().advance(1s);
             window().click({"invitation-accept", sc2_ui().pending_invitations.at(0).invitation_id});
         }},
        {"a command that was called off",
         [this] {
             window().click("add-channel");
             window().key("escape");
             window().key("enter");
             window().type("/w Ilka a sec");
             window().key("escape");
             window().key("escape");
             window().key("enter");
         }},
        {"a \"/w\" that was called off",
         [this] {
             window().type("/w Il");
             window().key("escape");
             window().key("escape");
         }},
        {"a + that was called off by a click elsewhere",
         [this] {
             window().click("add-channel");
             window().click({600, 300});
         }},
    };
    for (auto const& [name, act] : cases) {
        SCOPED_TRACE(name);
        act();
        window().advance(1s);
        window().type("hello, all");
        window().key("enter");
        EXPECT_EQ(lines_sent(), 1);
    }
}

TEST_F(Inputs, AGlanceChangesNothing)
{
    auto const open_settings_by_menu = [this] {
        window().click("account");
        window().advance(1s);
        window().click("account-settings");
    };
    struct Panel {
        char const* name;
        std::function<void()> open;
        char const* cross;
    };
    Panel const panels[] = {
        {"the friends", [this] { window().click("friends"); }, "friends-close"},
        {"the account menu", [this] { window().click("account"); }, nullptr},
        {"the settings", open_settings_by_menu, "settings-close"},
    };
    for (auto const& [name, open, cross] : panels) {
        std::function<void()> const ways_to_close[] = {
            [this] { window().key("escape"); },
            [this] { window().click(beside_panels); },
            [&] { cross ? window().click(std::string_view(cross)) : open(); },
            [&] { view().shell_overlay.is_open(ShellOverlay::Settings) ? window().key("escape") : open(); },
        };
        for (auto const& close : ways_to_close) {
            SCOPED_TRACE(fmt::format("{}, {}", name, &close - ways_to_close));
            open();
            window().advance(1s);
            ASSERT_EQ(invitation(), "First press Escape to chat here");
            close();
            window().advance(1s);
            ASSERT_EQ(invitation(), "Press Enter to chat");
            window().type("hello, all");
            window().click(window().text_bounds("hello, all").center());
            window().key("enter");
            ASSERT_EQ(lines_sent(), 1);
            window().move(on_transcript);
        }
    }
}

TEST_F(Inputs, AWhisperGoesOnAfterAGlanceAtSomethingElse)
{
    say("/w Ilka hello");
    std::function<void()> const ways_to_close[] = {[this] { window().key("escape"); },
                                                   [this] { window().click(beside_panels); },
                                                   [this] { window().click("account"); }};
    for (auto const& close : ways_to_close) {
        SCOPED_TRACE(&close - ways_to_close);
        window().advance(1s);
        window().click("account");
        window().advance(1s);
        close();
        window().type("and more");
        window().key("enter");
    }
    EXPECT_EQ(worker().take<SessionCommand::Whisper>().size(), 4);

    window().click("account");
    window().advance(1s);
    window().click("composer");
    window().type("hello, all");
    window().key("enter");
    EXPECT_EQ(lines_sent(), 1);
}

TEST_F(Inputs, TheComposerSaysWhatHasToBeDoneFirst)
{
    struct Case {
        char const* name;
        std::function<void()> act;
        char const *said, *keys;
    };
    Case const cases[] = {
        {"the friends are open", [this] { window().click("friends"); }, "First press Escape to chat here", "escape"},
        {"the member list has the keys", [this] { window().hover("roster-scroll"); }, "First press Enter to chat here",
         "enter"},
        {"it has taken some",
         [this] {
             window().hover("roster-scroll");
             window().type("il");
         },
         "Press Escape twice to chat here", "escape escape"},
        {"a conversation was closed by the friends' button",
         [this] {
             say("/w Ilka hello");
             window().advance(1s);
             window().click("friends");
         },
         "First press Enter to chat here", "enter"},
        {"a whisper has been begun",
         [this] {
             say("/w Ilka hello");
             window().type("and");
         },
         "Press Escape twice to chat here", "escape escape"},
        {"the party has gone", [this] { say("/p"); }, "Press Escape twice to chat here", "escape escape"},
        {"a whisper has long been left, and somebody else's conversation now",
         [this] {
             say("/w Ilka hello");
             window().type("and");
             window().click("friends-close");
             window().advance(1s);
             window().key("enter");
             say("/w Tom hello");
         },
         "First press Escape to chat here", "escape"},
        {"a channel beneath a menu can't be joined",
         [this] {
             join("Pit", 1);
             say("/join Den");
             window().click("account");
             chat(sc2::chat::JoinFailed{ConversationKey::Private{"Den"}, 10000});
             window().advance(1s);
             window().key("escape");
         },
         "Press Escape twice to chat here", "escape escape"},
    };
    for (auto const& [name, act, said, keys] : cases) {
        SCOPED_TRACE(name);
        act();
        window().advance(1s);
        EXPECT_EQ(invitation(), said);
        for (auto const key : strings::split(keys, ' '))
            window().key(key);
        window().advance(1s);
        EXPECT_EQ(invitation(), "Press Enter to chat");
        window().type("hello, all");
        window().key("enter");
        EXPECT_EQ(lines_sent(), 1);
        window().move(on_transcript);
    }
}

TEST_F(Inputs, WhatMayBeForAPersonIsNotSaidInTheChannel)
{
    struct Case {
        char const* name;
        std::function<void()> act;
    };
    view().active_session().social.record_whisper({"Lena"}, "hello", false, "");
    auto const turn_to_lena_in_mid_whisper = [this] {
        window().key("enter");
        window().type("/w Tom and");
        window().click("friends");
        window().advance(1s);
        window().click_text("Lena");
        window().advance(1s);
    };
    toolkit::Id const ilka{"roster-user", 2};
    Case const cases[] = {
        {"Escape in mid-whisper",
         [this] {
             say("/w Ilka hello");
             window().type("and");
             window().key("escape");
         }},
        {"the panel's × in mid-whisper",
         [this] {
             say("/w Ilka hello");
             window().type("and");
             window().click("friends-close");
         }},
        {"the arrow back in mid-whisper, and Escape",
         [this] {
             say("/w Ilka hello");
             window().type("and");
             window().click("conversation-back");
             window().advance(1s);
             window().key("escape");
         }},
        {"a look at another conversation in mid-whisper",
         [this] {
             say("/w Ilka hello");
             window().type("and");
             window().click("conversation-back");
             window().advance(1s);
             window().click_text("Lena");
             window().advance(1s);
             window().key("escape");
         }},
        {"a look at a conversation behind the beginning of a whisper",
         [this] {
             window().type("/w Ilka and");
             window().key("escape");
             window().click("friends");
             window().advance(1s);
             window().click_text("Lena");
             window().advance(1s);
             window().click("friends-close");
         }},
        {"the friends' button in mid-whisper",
         [this] {
             say("/w Ilka hello");
             window().type("and");
             window().click("friends");
         }},
        {"the + in mid-whisper, and Escape",
         [this] {
             say("/w Ilka hello");
             window().type("and");
             window().click("add-channel");
             window().key("escape");
         }},
        {"a command beneath the friends, and their ×",
         [this] {
             window().click("friends");
             window().advance(1s);
             window().type("/w Ilka and");
             window().click("friends-close");
         }},
        {"another conversation in mid-whisper, and Escape",
         [&] {
             turn_to_lena_in_mid_whisper();
             window().type("one moment");
             window().key("enter");
             window().key("escape");
         }},
        {"another conversation in mid-whisper, and a double click on that",
         [&] {
             turn_to_lena_in_mid_whisper();
             window().click("composer", 2);
         }},
        {"a look at the settings after that",
         [this] {
             window().key("enter");
             window().type("/w Tom and");
             window().key("escape");
             overlays::open_settings(view());
             window().advance(1s);
             window().key("escape");
         }},
        {"Escape behind the name of a whisper",
         [this] {
             window().type("/w Ilka ");
             window().key("escape");
         }},
        {"a click on a member", [&] { window().click(ilka); }},
        {"a right click on a member",
         [&] {
             window().press(window().middle_of(ilka), toolkit::Button::Right);
             window().release(window().middle_of(ilka), toolkit::Button::Right);
         }},
        {"a member's name in the filter",
         [this] {
             window().hover("roster-scroll");
             window().type("Ilka");
             window().key("enter");
         }},
        {"a command that has lost the keys",
         [this] {
             window().type("/w Ilka");
             window().click(on_transcript);
             window().key("enter");
         }},
        {"a wide slash", [this] { window().type("／w Ilka "); }},
    };
    for (auto const& [name, act] : cases) {
        SCOPED_TRACE(name);
        act();
        for (auto const* const words : {"a secret", "and more of it"}) {
            window().advance(1s);
            window().type(words);
            window().key("enter");
            if (view().shell_overlay.is_open()) // They have reached that person.
                continue;
            window().click("friends");
            window().advance(1s);
            window().key("escape");
        }
        EXPECT_EQ(lines_sent(), 0) << "nor after a look at the friends";
        for (int presses = 0; presses < 3; ++presses)
            window().key("escape");
        window().move(on_transcript);
        sc2_ui().inputs.roster_filter->clear();
        window().advance(1s);
    }
}

TEST_F(Inputs, AClickIntoALineThatWasEnteredForOthersDoesNotMakeItOneForThoseShown)
{
    say("/join Den");
    window().type(std::string(99, 'x')); // So that the click meets it.
    window().key("enter");
    chat(sc2::chat::JoinFailed{ConversationKey::Private{"Den"}, 10000});
    window().key("escape");
    window().advance(1s);
    window().click("composer");
    window().key("enter");
    window().frame();
    EXPECT_EQ(lines_sent(), 0);
    EXPECT_TRUE(window().shows("Not sent to Den: xxx"));
}

TEST_F(Inputs, WhatIsTypedBehindAWhisperThatCameBackDoesNotJoinItsLastWord)
{
    say("/w Ilka hello");
    auto& social = view().active_session().social;
    for (bool const is_open : {true, false}) {
        SCOPED_TRACE(is_open);
        window().advance(1s);
        if (!is_open)
            window().click("conversation-back");
        window().advance(1s);
        auto const& [id, peer] = std::tie(social.conversations.front().id, social.conversations.front().peer);
        EXPECT_TRUE(social.give_back(id, peer, "refused"));
        if (is_open)
            window().click("conversation-back");
        window().advance(1s);
        window().click({"social-whisper", 0});
        window().type("again");
        EXPECT_EQ(social.whisper_input->text(), "refused again");
        social.whisper_input->clear();
    }
}

TEST_F(Inputs, OneEnterIsEnoughAfterSomethingThatWasDeleted)
{
    window().hover("roster-scroll");
    window().type("il");
    window().key("enter");
    window().move(on_transcript);
    window().type("x");
    window().key("backspace");
    EXPECT_EQ(invitation(), "First press Enter to chat here");
    window().key("enter");
    EXPECT_EQ(invitation(), "Press Enter to chat");
}

TEST_F(Inputs, AConversationSaysWhenItIsNotTalkedTo)
{
    say("/w Ilka hello");
    window().advance(1s);
    EXPECT_EQ(window().read("conversation-input"), "Whisper Ilka#77");
    show_plain_notice(view(), "STATUS", "something");
    window().key("escape"); // Which may have been meant to lead back to the channel.
    window().advance(1s);
    EXPECT_EQ(window().read("conversation-input"), "First click here to whisper");
    window().click("conversation-input");
    window().type("and more");
    window().key("enter");
    EXPECT_EQ(worker().take<SessionCommand::Whisper>().size(), 2);
}

TEST_F(Inputs, ANameThatWasBegunDoesNotGetTheRestOfAWhisperToSomebodyElse)
{
    say("/w Ilka hello");
    worker().take<SessionCommand::Whisper>();
    view().active_session().social.record_whisper({"Ilka"}, "hello yourself", false, "");
    window().click("friends-close");
    window().advance(1s);
    window().type("/w Tom ");
    window().click("friends");
    window().advance(1s);
    window().click({"social-whisper", 0});
    window().type("for Ilka");
    window().key("escape");
    window().type("alone");
    window().key("enter");
    EXPECT_THAT(worker().take<SessionCommand::Whisper>(), IsEmpty());
}

TEST_F(Inputs, AClickIntoAWhisperThatWasBegunGoesOnWithItWhoeverWasAddressedBefore)
{
    window().type("/w Tom");
    window().key("escape");
    window().advance(1s);
    EXPECT_EQ(invitation(), "First press Enter to chat here");
    window().type("/w Ilka hey ");
    window().click("composer");
    window().type("a secret");
    window().key("enter");
    EXPECT_EQ(lines_sent(), 0);
    EXPECT_EQ(worker().take<SessionCommand::Whisper>().size(), 1);
}

TEST_F(Inputs, ANameBegunRightBehindOtherWordsGetsNothingThatIsForOthers)
{
    say("/w Ilka hello");
    window().advance(1s);
    std::function<void()> const turns[] = {
        [this] {
            window().click("friends-close");
            window().advance(1s);
            window().click("friends");
            window().advance(1s);
            window().click({"social-whisper", 0});
        },
        [this] {
            window().click({"channel-tab", selected_tab().tab_id});
        },
        [this] {
            window().click({"roster-user", 2});
            window().move(on_transcript);
        },
    };
    for (auto const& turn_to_others : turns) {
        SCOPED_TRACE(&turn_to_others - turns);
        window().type("half a line/w Tom ");
        turn_to_others();
        window().advance(1s);
        window().type("for others");
        window().key("enter");
        for (auto const& whisper : worker().take<SessionCommand::Whisper>())
            EXPECT_NE(whisper.peer, "Tom");
        window().key("escape");
        window().advance(1s);
    }
}

TEST_F(Inputs, ACommandInAConversationIsNotSaidThere)
{
    say("/w Ilka hello");
    worker().take<SessionCommand::Whisper>();
    for (auto const* const line : {"/msg Tom a secret", "/me waves"}) {
        window().type(line);
        window().key("enter");
        window().frame();
        EXPECT_TRUE(window().shows(fmt::format("Not sent to Ilka: {}", line)));
    }
    for (auto const* const words : {"you can come/join us", "but tell nobody"}) {
        window().type(words);
        window().key("enter");
        window().advance(1s);
    }
    EXPECT_EQ(selected_tab().title, "General");
    EXPECT_THAT(worker().take<SessionCommand::Whisper>(), IsEmpty());
    EXPECT_EQ(lines_sent(), 0);

    window().type("/w Tom ");
    window().key("escape");
    window().advance(1s);
    say("/w Ilka hello again");
    window().type("for Ilka");
    window().key("enter");
    for (auto const& whisper : worker().take<SessionCommand::Whisper>())
        EXPECT_EQ(whisper.peer, "Ilka#77");

    for (auto const* const line : {"/ w Tom", "he is wrong", " / W Tom always"}) {
        window().type(line);
        window().key("enter");
        window().advance(1s);
    }
    auto const whispers = worker().take<SessionCommand::Whisper>();
    EXPECT_EQ(whispers.size(), 2);
    for (auto const& whisper : whispers)
        EXPECT_EQ(whisper.peer, "Tom");
}

TEST_F(Inputs, TheGamesListTakesNoWordsAlong)
{
    for (auto const* const typed_there : {"", "x"}) { // Which it has no use for.
        SCOPED_TRACE(typed_there);
        window().type("/w Ilka keep it");
        window().click("account");
        window().advance(1s);
        window().click("account-games-list");
        window().advance(3s);
        window().type(typed_there);
        window().key("1");
        window().advance(3s);
        window().type(" for Tom");
        window().key("enter");
        EXPECT_THAT(worker().take<SessionCommand::Whisper>(), IsEmpty());
        window().key("enter");
    }
}

TEST_F(Inputs, AWhisperThatWasBegunGoesOnAfterTheGamesListOnceTheUserTurnsToIt)
{
    std::pair<char const*, std::function<void()>> const cases[] = {
        {"/w Ilka keep ", [this] { window().click("composer"); }},
        {"/w Ilka ", [this] { window().key("enter"); }},
    };
    for (auto const& [begun, turn_to_it] : cases) {
        SCOPED_TRACE(begun);
        window().type(begun);
        window().click("account");
        window().advance(1s);
        window().click("account-games-list");
        window().advance(3s);
        window().key("1");
        window().advance(3s);
        turn_to_it();
        window().type("it");
        window().key("enter");
        EXPECT_EQ(worker().take<SessionCommand::Whisper>().size(), 1);
        window().click("friends-close");
        window().advance(1s);
        window().key("enter");
    }
}

TEST(InputsAtFirst, ALetterOnTheGamesListMutesNobody)
{
    ScriptedClient client;
    client.connect();
    auto& window = client.window();
    window.advance(2s);
    window.type("hello");
    window.key("enter");
    window.advance(3s);
    ASSERT_TRUE(client.view().is_shown(ProductKind::StarCraft2));
    EXPECT_EQ(window.read("composer"), "Press Enter to chat");
    window.type("hello, all");
    window.key("enter");
    EXPECT_EQ(client.worker().take<SessionCommand::SendChat>().size(), 1);
}

TEST_F(Inputs, AWhisperBegunWithPartOfANameGoesOnAfterTheUserHasSentIt)
{
    say("/w Ilk are you there");
    EXPECT_THAT(worker().take<SessionCommand::Whisper>(), IsEmpty());
    window().key("enter");
    window().type("and now?");
    window().key("enter");
    EXPECT_EQ(worker().take<SessionCommand::Whisper>().size(), 2);
}

TEST_F(Inputs, ASentenceThatLacksItsBeginningIsNotSaid)
{
    overlays::show_games_list(view());
    window().advance(2s);
    view().talks_to() = TalksTo::Channel; // As after a visit that was meant.
    window().click({"game-card", index_of(ProductKind::StarCraft2)});
    window().advance(500ms);
    window().type("I would never");
    window().advance(3s);
    for (auto const* const words : {" say that", "nor this"}) {
        window().type(words);
        window().key("enter");
        window().key("enter");
    }
    EXPECT_EQ(lines_sent(), 0);
}

TEST_F(Inputs, WordsForAPartyThatIsNotThereAreNotSaidUntilTheUserHasSeenThat)
{
    say("/p");
    say("for the party");
    EXPECT_EQ(lines_sent(), 0);
    window().key("escape");
    window().key("escape");
    say("hello, all");
    EXPECT_EQ(lines_sent(), 1);
}

TEST_F(Inputs, AClickOnATabMayMoveALittle)
{
    join("Den", 1);
    auto const general = window().middle_of({"channel-tab", sc2_ui().tabs.open.at(0).tab_id});
    window().drag(general, {general.x + 6, general.y});
    say("hello, all");
    EXPECT_EQ(worker().take<SessionCommand::SendChat>().at(0).slot, 0);
}

TEST_F(Inputs, WordsBehindAClickWhoseTabHasGoneAreNotSaid)
{
    join("Den", 1);
    auto const place = window().middle_of({"channel-tab", sc2_ui().tabs.open.at(0).tab_id});
    window().press(place);
    sc2_ui().tabs.take(0);
    window().frame();
    window().release(place);
    window().type("for General");
    window().key("enter");
    EXPECT_EQ(lines_sent(), 0);
}

TEST_F(Inputs, APointerThatRestsClosesOneTabAfterAnotherAndNobodyIsLessAddressed)
{
    for (std::uint8_t slot = 1; auto const* const name : {"Den", "Pen", "Ten", "Attic"})
        join(name, slot++);
    auto const cross = window().middle_of({"close-channel-tab", sc2_ui().tabs.open.at(1).tab_id});
    for (auto const pause : {60ms, 1000ms, 60ms, 1000ms}) {
        window().click(cross);
        advance(pause);
        window().advance(pause);
    }
    window().advance(1s);
    window().press(cross, toolkit::Button::Left, 2); // Of a double click.
    window().release(cross);
    window().advance(1s);
    ASSERT_EQ(sc2_ui().tabs.open.size(), 3);
    say("for the Attic");
    EXPECT_EQ(worker().take<SessionCommand::SendChat>().at(0).audience, selected_tab().audience());

    window().press(window().middle_of("channel-tabs"), toolkit::Button::Right);
    window().click(on_transcript);
    window().click("composer");
    say("and more of it");
    EXPECT_EQ(lines_sent(), 1);
}

TEST_F(Inputs, WhoeverIsMovedToAnotherPublicChannelIsNotTakenOnToAPrivateOne)
{
    ConversationKey const other = ConversationKey::Public{9};
    open_conversation(view(), other);
    confirm_join(other, 1);
    join("Den", 2);
    select_tab(view(), 0);
    be_put_out(0);
    window().advance(2s);
    window().frame();
    say("hello, all");
    EXPECT_EQ(worker().take<SessionCommand::SendChat>().at(0).slot, 1);

    window().click({"close-channel-tab", selected_tab().tab_id});
    window().advance(1s);
    ASSERT_EQ(selected_tab().title, "Den");
    window().key("enter");
    say("hello again");
    EXPECT_EQ(lines_sent(), 0);
}

TEST_F(Inputs, TheMenuPastesWhereTheUserIsTyping)
{
    install_application_actions();
    desktop().clipboard = "pasted";
    window().type("old ");
    window().key("f10");
    window().click_text("Paste");
    EXPECT_EQ(typed(), "old pasted");
}

TEST_F(Inputs, APanelOpensAgainWhileItCloses)
{
    say("/w Ilka hello");
    window().advance(1s);
    window().key("escape");
    window().click("friends");
    window().advance(1s);
    EXPECT_TRUE(view().shell_overlay.is_open(ShellOverlay::Social));
    window().type("a secret");
    window().key("enter");
    EXPECT_EQ(lines_sent(), 0);
}

TEST_F(Inputs, AWordInAnotherGameDoesNotEndAWhisperInThisOne)
{
    connect({"S2", "S1"});
    for (auto const stage : {ConnectionStage::Web, ConnectionStage::Done})
        report(session::ClientEvent::Stage{stage}, ProductKind::Remastered);
    auto const go_to = [this](ProductKind game, std::string const& account_button) {
        for (auto const& button : {account_button, account_button + "-games-list"}) {
            window().click(std::string_view(button));
            window().advance(2s);
        }
        window().click({"game-card", index_of(game)});
        window().advance(3s);
    };
    say("/w Ilka hello");
    go_to(ProductKind::Remastered, "account");
    ASSERT_TRUE(view().is_shown(ProductKind::Remastered));
    window().key("enter");
    go_to(ProductKind::StarCraft2, "scr-account");
    ASSERT_TRUE(view().is_shown(ProductKind::StarCraft2));
    window().type("and more of it");
    window().key("enter");
    EXPECT_EQ(lines_sent(), 0);
}

TEST_F(Inputs, AnEditingKeyThatNoInputHearsGoesToTheComposer)
{
    desktop().clipboard = "pasted";
    std::pair<std::string_view, std::string_view> const cases[] = {
        {"backspace", "ol"}, {"ctrl-v", "oldpasted"}, {"ctrl-a backspace", ""}, {"left delete", "ol"}};
    for (auto const& [keys, left] : cases) {
        SCOPED_TRACE(keys);
        sc2_ui().inputs.composer->reset("old");
        sc2_ui().inputs.composer->state.set_caret(3);
        window().click(on_transcript);
        ASSERT_EQ(sc2_ui().inputs.role(), InputRole::None);
        for (auto const key : strings::split(keys, ' '))
            window().key(key);
        EXPECT_EQ(typed(), left);
    }
}

TEST_F(Inputs, ThePointerLeavesTheKeysWithASentenceButAClickOrEscapeTakesThem)
{
    window().type("half");
    window().move(on_transcript);
    window().type(" a");
    window().hover("roster-scroll");
    window().type(" line");
    EXPECT_EQ(typed(), "half a line");

    window().click("roster-scroll");
    window().type("il");
    EXPECT_EQ(filter(), "il");

    for (auto const& take : {std::function<void()>([this] { window().click(on_transcript); }),
                             std::function<void()>([this] { window().key("escape"); })}) {
        window().hover("composer");
        take();
        EXPECT_EQ(sc2_ui().inputs.role(), InputRole::None);
    }
}

TEST_F(Inputs, TheKeysStayWhereTheyAreDuringAPress)
{
    window().type("copy me");
    auto const box = window().bounds("composer");
    Point const past_the_edge{box.x - 8, box.center().y};
    window().drag(box.center(), past_the_edge);
    window().key("ctrl-c");
    EXPECT_EQ(desktop().clipboard, "copy me");

    auto const roster = window().bounds("roster-scroll").center();
    window().press(on_transcript);
    window().move(roster);
    window().type("il");
    EXPECT_EQ(filter(), "");
}

TEST_F(Inputs, TheScrollbarsThumbIsPartOfTheRoster)
{
    list_guests(100);
    window().hover("roster-scroll");
    window().wheel("roster-scroll", 1);
    list_guests(101);
    window().hover("scrollbar-thumb");
    window().advance(1s);
    EXPECT_THAT(window().read("roster-scroll"), HasSubstr("Guest 100"));
    window().type("g");
    EXPECT_EQ(filter(), "g");

    window().move(on_transcript);
    advance(100ms);
    window().advance(1s);
    EXPECT_THAT(window().read("roster-scroll"), Not(HasSubstr("Guest 100")));
}

TEST_F(Inputs, WhatAnInputMethodWritesIsHeardLikeKeys)
{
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
    auto namesake = sample_member(51, "Juniper");
    namesake.person = person_called("somebody else");
    chat(sc2::chat::RosterUpdate{{sample_member(50, "Juniper"), namesake}, true, 0});
    for (auto const& write : ways_to_write) {
        SCOPED_TRACE(&write - ways_to_write);
        say("/w Juniper"); // That could be either.
        write();
        EXPECT_EQ(typed(), "/w Juniper 지금");

        sc2_ui().inputs.composer->clear();
        window().click("roster-header");
        window().commit("/");
        write();
        EXPECT_EQ(typed(), "/지금");
        sc2_ui().inputs.composer->clear();

        say("/whisper Juniper"); // There is no such command.
        write();
        window().key("enter");
        EXPECT_EQ(lines_sent(), 0);
    }
}

} // namespace
} // namespace app

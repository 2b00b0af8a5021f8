/*
 * Plays session events into a scripted Remastered window and checks the transcript, roster,
 * conversations and friends panel that result. Most tests feed events with the `hear` helpers,
 * then compare either the state or the text that the window shows. The order of events matters,
 * since each one builds on the channel and the friends left by those before it.
 */
#include "app/products/scr/chat_events.h"

#include "app/testing/scripted_remastered.h"
#include "system/http/client.h"
#include "system/testing/results.h"

#include <gmock/gmock.h>

#include <atomic>

namespace app {
namespace {

using session::ClientEvent;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using enum scr::ScrChatKind;

// The fixture supplies the window, the session and the `hear` helpers. `roster` returns the list
// as text, with rows and their status labels separated by bars.
struct RemasteredEvents : testing::Test, ScriptedRemastered {
    std::string roster() { return window().read("scr-roster-list"); }
};

TEST_F(RemasteredEvents, ShowsEachKindOfMessage)
{
    // The fields are kind, sender, text, account id and whether the whisper is outgoing. Talk
    // without a sender is shown as a bare notice, and a broadcast drops its sender.
    std::pair<scr::ScrChatMessage, char const*> const cases[] = {
        {{Talk, "Ilka", "hi"}, "Ilka: hi"},
        {{Emote, "Ilka", "waves"}, "* Ilka waves"},
        {{Talk, {}, "said by nobody"}, "said by nobody"},
        {{Broadcast, "Ilka", "Restart soon"}, "BROADCAST: Restart soon"},
        {{Information, {}, "Welcome"}, "Welcome"},
        {{Alert, {}, "Too fast"}, "!  Too fast"},
        {{Whisper, "Ilka", "psst"}, "WHISPER  Ilka: psst"},
        {{Whisper, "Ilka", "what?", {}, true}, "WHISPER  To Ilka: what?"},
    };
    for (auto const& [message, line] : cases) {
        hear_line(message);
        EXPECT_EQ(lines().back(), line);
        EXPECT_TRUE(window().shows(line)) << line;
    }
    // A status line from the session looks the same as an alert from the chat.
    hear(ClientEvent::StatusLine{"Nobody has that name."});
    EXPECT_EQ(lines().back(), "!  Nobody has that name.");
    // The incoming and the outgoing whisper are both filed under "Ilka". The "To " label is added
    // after recording, so it doesn't create a second conversation.
    EXPECT_EQ(social().conversation_with({"Ilka"}).thread.size(), 2);
}

TEST_F(RemasteredEvents, TranscriptAndFilterSurviveAnUpdateButNotAChannelChange)
{
    // Typing over the roster sets its filter to "i", and the home key selects Ilka, who is missing
    // from the next update.
    hear_line({Talk, "Ilka", "hi"});
    window().hover("scr-roster-list");
    window().type("i");
    window().key("home");
    ASSERT_EQ(state().channel->roster.selection, scr::scr_member_id("Ilka"));

    // The update has the same channel id, so the transcript and the filter stay. Of the four
    // members, Tom doesn't match "i", which leaves three rows, while the join line still counts
    // all four. Aki comes last because away members are placed after the others.
    hear_members({member("Aki", "away"), member("Tom"), member("mira"), member("Pim", "busy")});
    EXPECT_THAT(lines(), ElementsAre("YOU JOINED LOBBY /// 4 ONLINE", "Ilka: hi"));
    EXPECT_EQ(roster(), "/// EVERYONE — 3 | mira | Pim | Busy | Aki | Away");
    EXPECT_EQ(state().channel->roster.selection, std::nullopt);

    // Another id replaces the channel object: the old lines are gone, and the filter is reset, so
    // Tom is listed again.
    hear(ClientEvent::ScrChannel{{8, "op-den", "The Den", false, {member("Tom")}}});
    EXPECT_THAT(lines(), ElementsAre("YOU JOINED THE DEN /// 1 ONLINE"));
    EXPECT_EQ(window().read("scr-roster-header"), "The Den | TYPE TO FILTER");
    EXPECT_EQ(roster(), "/// EVERYONE — 1 | Tom");
}

TEST_F(RemasteredEvents, RejoiningAfterARemovalAddsAJoinLine)
{
    // The same id with `left` set keeps the channel and its transcript, so the alert that follows
    // still has a place to go.
    hear(ClientEvent::ScrChannel{{.id = lobby, .name = "Lobby", .left = true}});
    hear_line({Alert, {}, "You are no longer in Lobby."});
    // The first of these snapshots changes left to joined and adds a line. The second finds the
    // user already joined and adds none. Both join lines read 1 because the count is taken from
    // the current members, not stored with the entry.
    hear_members({member("Mira"), member("Ilka")});
    hear_members({member("Mira")});
    EXPECT_THAT(lines(), ElementsAre("YOU JOINED LOBBY /// 1 ONLINE", "!  You are no longer in Lobby.",
                                     "YOU JOINED LOBBY /// 1 ONLINE"));
}

TEST_F(RemasteredEvents, MembersWithTheSameIdAreBothListed)
{
    // The test depends on this collision. If the ids ever differ, it stops here instead of passing
    // without checking anything.
    ASSERT_EQ(scr::scr_member_id("costarring"), scr::scr_member_id("liquid"));
    hear_members({member("costarring"), member("liquid"), member("Mira")});
    EXPECT_EQ(roster(), "/// EVERYONE — 3 | costarring | liquid | Mira");
    // One of the pair leaves and comes back, and both must then have a row again.
    hear_members({member("liquid"), member("Mira")});
    hear_members({member("costarring"), member("liquid")});
    EXPECT_EQ(roster(), "/// EVERYONE — 2 | costarring | liquid");
}

TEST_F(RemasteredEvents, EchoOfAReplyJoinsTheSendersConversation)
{
    hear_line({Whisper, "Stranger", "psst", 99});
    // The reference is used after another conversation has been added, so conversations must keep
    // their address.
    auto const& stranger = *social().listed_conversations().at(0);
    // This echo names the conversation and joins it, although that one is addressed by account 99.
    // The next echo names none and gets a conversation addressed by name.
    hear(ClientEvent::ScrWhisperEcho{"Stranger", "yes?", stranger.id});
    hear(ClientEvent::ScrWhisperEcho{"Other", "hello"});
    EXPECT_EQ(stranger.peer.target, WhisperTarget{WhisperTarget::AccountId{99}});
    EXPECT_EQ(social().listed_conversations().at(0)->peer.target, WhisperTarget{WhisperTarget::Name{"Other"}});
    // Only the stranger's "psst" counts as unread, since echoes are the user's own whispers.
    EXPECT_EQ(social().unread_total(), 1);
    EXPECT_TRUE(stranger.thread.back().outgoing);
}

TEST_F(RemasteredEvents, FriendAndTheirCharacterShareAConversationButANamesakeDoesNot)
{
    using enum scr::ScrFriendStatus;
    // The friends list uses full BattleTags, while a whisper may carry just a character's name.
    // Account 5 links "Ilka" with "Ilka#1234".
    hear(ClientEvent::ScrFriends{{{"Ilka#1234", {}, 5, InGame}, {"Tom#9", {}, 6, InGame}}});
    hear_line({Whisper, "Ilka", "there?", 5, true});
    hear_line({Whisper, "Ilka#1234", "yes", 5});
    ASSERT_EQ(social().listed_conversations().size(), 1);
    EXPECT_EQ(social().listed_conversations()[0]->peer.target, WhisperTarget{WhisperTarget::AccountId{5}});

    // This Tom has account 99 and the friend Tom#9 has account 6, so the shared name must not
    // merge them.
    hear_line({Whisper, "Tom", "it's me, honestly", 99});
    ASSERT_EQ(social().listed_conversations().size(), 2);
    EXPECT_EQ(social().listed_conversations()[1]->peer.target, WhisperTarget{WhisperTarget::AccountId{99}});
}

TEST_F(RemasteredEvents, RefusedLineIsReportedOnceAndRefusedWhisperInItsConversation)
{
    // Taken while the user is still in the lobby, since the event has to name the channel that the
    // line was meant for.
    auto const lobby = state().channel->audience();
    hear(ClientEvent::LineRefused{"hello", lobby});
    EXPECT_EQ(lines().back(), "!  Not sent to Lobby: hello");
    // Entering another channel also reports unsent text, which must not repeat the refused line.
    hear(ClientEvent::ScrChannel{{8, "", "Den"}});
    window().frame();
    EXPECT_FALSE(window().shows("Not sent")) << "reported twice";

    hear(ClientEvent::WhisperRefused{"Kit#2", "psst"});
    EXPECT_EQ(social().listed_conversations().at(0)->thread.back().text, "Not sent: psst");
}

TEST_F(RemasteredEvents, FriendsGetAvatarsFromTheChannel)
{
    using enum scr::ScrFriendStatus;
    // The toggle counts friends who are not offline: Ilka in a game and Pim in another program,
    // but not Tom. Tom has no account id either, so whispers to him are addressed by name.
    hear(ClientEvent::ScrFriends{
        {{"ILKA#1234", {}, 5, InGame}, {"Tom#9", {}, {}, Offline}, {"Pim#1", {}, 6, InOtherProgram}}});
    EXPECT_EQ(window().read("scr-social-toggle"), "2");
    auto const& ilka = social().entries.at(0);
    auto const& tom = social().entries.at(1);
    EXPECT_EQ(ilka.presence, PresenceStatus::InGame);
    EXPECT_EQ(ilka.target, WhisperTarget{WhisperTarget::AccountId{5}});
    EXPECT_EQ(tom.target, WhisperTarget{WhisperTarget::Name{"Tom#9"}});

    // "Ilka" in the channel must match the friend "ILKA#1234" whatever the case. Tom is not in the
    // channel and keeps the default.
    hear_members({member("Ilka", "", "avatar_zerg_queen")});
    window().click("scr-social-toggle");
    window().advance(1s);
    EXPECT_THAT(window().tree({"social-friend", 0}), HasSubstr("avatar_zerg_queen.jpg"));
    EXPECT_THAT(window().tree({"social-friend", 1}), HasSubstr("avatar_default_scrlogo.png"));
}

TEST_F(RemasteredEvents, AvatarFromAWebAddressIsFetchedOnceForRosterAndFriendsPanel)
{
    // Answers every request with the same bundled picture and counts the requests. The counter is
    // mutable because `send` is const, and atomic so that it can be read even if requests run on
    // another thread.
    struct OnePicture : http::Client {
        Result<http::Response, http::Failure> send(http::Request const&) const override
        {
            ++requests;
            return http::Response{.body = must(toolkit::read_asset("images/products/wc3/portraits/p003.png"))};
        }
        mutable std::atomic<int> requests = 0;
    };
    auto const site = std::make_shared<OnePicture>();
    // The client is swapped before the restart, after which the connection and the sign-in are
    // gone through again.
    web = site;
    restart();
    connect({"S2", "S1"});
    sign_in();
    enter(game);
    hear(ClientEvent::ScrFriends{{{"Ilka#1234"}}});
    window().click("scr-social-toggle");

    hear_members({member("Ilka", "", "https://example.org/ilka.png")});
    auto const shows_default = [this](toolkit::Id row) {
        return window().tree(row).find("avatar_default") != std::string::npos;
    };
    // The default is shown until the picture has arrived, hence the wait. The roster must then
    // have it too, from the same single request.
    EXPECT_TRUE(desktop().wait_until([&] { return !shows_default({"social-friend", 0}); }, 2ms));
    EXPECT_FALSE(shows_default({"scr-roster-member", scr::scr_member_id("Ilka")}));
    EXPECT_EQ(site->requests, 1);
}

TEST_F(RemasteredEvents, AvatarNamesGiveAccessOnlyToTheAvatarFolder)
{
    std::string const queen = "images/products/scr/avatars/avatar_zerg_queen.jpg";
    // An extension or a query after a known name makes no difference, so the .png request finds
    // the .jpg file. Paths get nothing, even the one that would lead back to an existing avatar,
    // because names are looked up and not opened.
    std::pair<char const*, ScrAvatar> const cases[] = {
        {"avatar_zerg_queen", queen},
        {"avatar_zerg_queen.png?v=2", queen},
        {"https://example.org/a.png?v=2", "https://example.org/a.png?v=2"},
        {"avatar_we_lack", {}},
        {"../../wc3/portraits/p003.png", {}},
        {"../avatars/avatar_zerg_queen.jpg", {}},
        {"file:///etc/passwd", {}},
        {"", {}},
    };
    for (auto const& [chosen, path] : cases)
        EXPECT_EQ(state().avatars.avatar_image_path(member("Ilka", "", chosen)), path) << chosen;
}

TEST_F(RemasteredEvents, AlertOpensANoticeIfThereIsNoChannel)
{
    // The connection goes back to an earlier stage and completes again, and no channel is reported
    // before the alert.
    hear(ClientEvent::Stage{ConnectionStage::Web});
    hear(ClientEvent::Stage{ConnectionStage::Done});
    hear_line({Alert, {}, "That channel is full."});
    EXPECT_TRUE(window().shows("That channel is full."));
}

TEST_F(RemasteredEvents, ReceivesLinesWhileAnotherGameIsShown)
{
    enter(ProductKind::StarCraft2);
    // The line is added to the transcript although the window shows another game, and it is there
    // on return.
    hear_line({Talk, "Ilka", "still there?"});
    EXPECT_THAT(window().read(), Not(HasSubstr("still there?")));
    enter(game);
    EXPECT_TRUE(window().shows("Ilka: still there?"));
}

} // namespace
} // namespace app

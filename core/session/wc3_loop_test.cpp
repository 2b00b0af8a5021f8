#include "core/games/wc3/game.h"
#include "core/games/wc3/testing/event_text.h"
#include "core/session/testing/wc3_test_bed.h"
#include "system/files.h"
#include "system/overloaded.h"
#include "system/strings.h"

#include <gmock/gmock.h>

namespace session {
namespace {

using Command = SessionCommand;
using Words = std::vector<std::string>;
using testing::HasSubstr;
using wc3::text_of;

/// The text of a chat event, status line or failure; empty for other events.
std::string words_for(ClientEvent const& event)
{
    return std::visit<std::string>(Overloaded{
                                       [](ClientEvent::Wc3Chat const& told) { return text_of(told.activity); },
                                       [](ClientEvent::StatusLine const& told) { return "! " + told.text; },
                                       [](ClientEvent::Failed const& told) { return "!! " + told.text; },
                                       [](auto const&) { return ""; },
                                   },
                                   event.value);
}

/// The chat and status lines up to one that ends with `last`.
Words lines_until(TestClient& client, std::string_view last)
{
    Words lines;
    while (lines.empty() || !(lines.back().ends_with(last) || lines.back().starts_with("!!")))
        if (auto words = words_for(client.next_event()); !words.empty())
            lines.push_back(std::move(words));
    return lines;
}

void await_roster(TestClient& client, testing::Matcher<std::string> const& fits)
{
    client.await<ClientEvent::Wc3ChannelMembers>([&](auto const& told) { return fits.Matches(text_of(told.roster)); });
}

void await_clan(TestClient& client, testing::Matcher<std::string> const& fits)
{
    client.await<ClientEvent::Wc3Clan>([&](auto const& told) { return fits.Matches(text_of(told.clan)); });
}

struct Wc3Loop : testing::Test, Wc3TestBed {
    realm::Held<realm::Wc3Stage> stage() { return realm->wc3_world().stage(); }
    realm::Wc3Player& resident(std::string_view name) { return stage()->player(realm::resident_named(name)); }
    realm::Wc3Channel& square() { return stage()->channels().front(); }
    void connect() { ASSERT_THAT(client.connect(), testing::EndsWith("Done")); }

    TestClient client{wc3_setup()};
};

TEST_F(Wc3Loop, TwoUsersSeeEachEventOnce)
{
    connect();
    auto const juno = realm::account_named("Juno");
    TestClient other({.home = folder / "juno",
                      .profile_file = realm->profile_file(),
                      .name = juno.name,
                      .product = ProductKind::Warcraft3});
    ASSERT_THAT(other.connect(), testing::EndsWith("Done"));
    auto const from = [](auto const& who, auto text) {
        return fmt::format("from {} ({}): {}", who.battle_tag, who.id, text);
    };
    auto const to = [](auto const& who, auto text) {
        return fmt::format("to {} ({}): {}", who.battle_tag, who.id, text);
    };

    client.say(" Lok'tar ✦\n", 0);
    client.send(Command::Whisper{juno.battle_tag, "psst", {WhisperTarget::Wc3Account{juno.id}}});
    EXPECT_EQ(lines_until(other, "psst"), (Words{"at 0: Mira: Lok'tar ✦", from(mira, "psst")}));

    other.send(Command::Whisper{mira.battle_tag, "yes?", {WhisperTarget::Wc3Account{mira.id}}});
    other.send(Command::Disconnect{});
    EXPECT_EQ(lines_until(client, "left 0"),
              (Words{juno.battle_tag + " joined 0", "at 0: Mira: Lok'tar ✦", to(juno, "psst"), from(juno, "yes?"),
                     juno.battle_tag + " left 0"}));
    EXPECT_EQ(other.follow_connection(), "Offline");
}

TEST_F(Wc3Loop, ChannelsAreJoinedAndLeftAndOnlyAChangedRosterIsSent)
{
    connect();
    client.send(Command::Wc3Join{" the tavern"});
    await_roster(client, testing::MatchesRegex("The Tavern at 1: .*Mira#[0-9]+ p[0-9]+ <NITE>.*"));

    auto const next_roster = [&] { return text_of(client.await<ClientEvent::Wc3ChannelMembers>().roster); };
    stage()->populate(square(), 1);
    EXPECT_THAT(next_roster(), testing::MatchesRegex("Town Square at 0: .*Peon.*"));
    stage()->set_mood(resident("Brick"), realm::Mood::Away);
    await_roster(client, testing::ContainsRegex("Brick#[0-9]+ p[0-9]+ away"));

    client.leave(1);
    client.say("anybody?", 1);
    client.send(Command::Whisper{"Brick", "hi", {WhisperTarget::Name{"Brick"}}});
    EXPECT_EQ(lines_until(client, "identity"), (Words{"left The Tavern at 1", "! You are no longer in The Tavern.",
                                                      "! WC3 whisper target has no AuroraFriends account identity"}));
    client.send(Command::Whisper{"Halcyon", "hi", {WhisperTarget::Wc3Account{resident("Halcyon").account_id}}});
    EXPECT_EQ(client.await<ClientEvent::StatusLine>().text,
              "Could not whisper Halcyon: Battle.net did not deliver it.");
    client.send(Command::Wc3Join{"Nowhere"});
    EXPECT_EQ(client.await<ClientEvent::LineRefused>().text, "/join Nowhere");
    client.send(Command::Wc3Join{"The Tavern"});
    EXPECT_THAT(next_roster(), testing::StartsWith("The Tavern at 1"));

    stage()->put_out(stage()->player(mira), square());
    EXPECT_EQ(lines_until(client, "at 0").back(), "left Town Square at 0");
}

TEST_F(Wc3Loop, FrequentRosterChangesAreReportedTogether)
{
    connect();
    constexpr int changes = 50;
    int rosters = 0;
    for (int change = 1; change <= changes; ++change) {
        stage()->set_mood(resident("Brick"), change % 2 == 0 ? realm::Mood::Away : realm::Mood::Available);
        stage()->say(resident("Kestrel"), square(), std::to_string(change));
        for (std::string heard; !heard.ends_with(fmt::format("Kestrel: {}", change));) {
            auto const event = client.next_event();
            rosters += event.get_if<ClientEvent::Wc3ChannelMembers>() != nullptr;
            heard = words_for(event);
        }
    }
    EXPECT_LT(rosters, changes / 2);
    stage()->set_mood(resident("Brick"), realm::Mood::Busy);
    await_roster(client, testing::ContainsRegex("Brick#[0-9]+ p[0-9]+ busy"));
}

TEST_F(Wc3Loop, ARefusedLeaveReportsTheChannelAgain)
{
    connect();
    realm->wc3_world().intercept([](realm::ClassicLink& link, classic::ClassicFrame const& request) {
        bool const refuses = request.header.method == wc3::method::leave_channel;
        if (refuses)
            link.reply(request.header, {}, 3);
        return refuses;
    });
    client.leave(0);
    EXPECT_THAT(lines_until(client, "at 0"), testing::ElementsAre(testing::StartsWith("still in Town Square with ")));
    await_roster(client, testing::StartsWith("Town Square at 0"));
    EXPECT_THAT(lines_until(client, "status 3"), testing::SizeIs(1)) << "the error comes after the channel";

    realm->wc3_world().intercept({});
    client.leave(0);
    EXPECT_EQ(lines_until(client, "at 0"), Words{"left Town Square at 0"});
}

TEST_F(Wc3Loop, FriendsAndClanAreReportedAtSignInAndAfterChanges)
{
    client.send(Command::Connect{});
    client.sign_in_on_the_web(client.await<ClientEvent::WebSignIn>().request);
    EXPECT_THAT(client.await<ClientEvent::Wc3PublicChannels>().names, testing::Contains("The Tavern"));
    auto const next_friends = [&] { return text_of(client.await<ClientEvent::Wc3Friends>().friends); };
    auto const halcyon = resident("Halcyon").battle_tag;
    EXPECT_THAT(next_friends(), HasSubstr(halcyon + " offline"));
    await_clan(client, testing::AllOf(testing::StartsWith("NITE Night Shift (Clan war"), HasSubstr(mira.battle_tag),
                                      HasSubstr(resident("Kestrel").battle_tag + " 1")));

    stage()->set_mood(resident("Halcyon"), realm::Mood::Available);
    EXPECT_THAT(next_friends(), HasSubstr(halcyon + ","));
    stage()->set_friend(resident("Halcyon"), false);
    EXPECT_THAT(next_friends(), testing::Not(HasSubstr(halcyon)));

    stage()->set_message_of_the_day("Postponed");
    await_clan(client, HasSubstr("(Postponed)"));
    stage()->set_clan_tag(resident("Brick"), "NITE");
    await_clan(client, HasSubstr("Brick"));
    stage()->set_clan_tag(stage()->player(mira), "");
    await_clan(client, "None");
}

TEST_F(Wc3Loop, SurvivesAMalformedWhisperAndAnUnwritableCookieButNotALostConnection)
{
    connect();
    must(files::remove(cookie_file));
    create_directories(cookie_file / "in the way");
    {
        auto const held = stage();
        held->player(mira).link->notify(wc3::method::whisper_received, hex("08 07"));
        held->say(resident("Kestrel"), square(), "one line");
        held->player(mira).link->notify(wc3::method::cookie_update, hex("0a 01 41"));
    }
    EXPECT_THAT(lines_until(client, ")"),
                testing::ElementsAre("at 0: Kestrel: one line", HasSubstr("! authentication error: WC3 offline cookie "
                                                                          "could not replace")));
    client.say(std::string(4096, 'x'), 0);
    EXPECT_THAT(lines_until(client, "xx"), testing::SizeIs(1));

    realm->cut_connections();
    EXPECT_THAT(client.follow_connection(), testing::MatchesRegex(R"(\(.+\) Offline)"));
}

TEST_F(Wc3Loop, ASignOutDeletesTheCookieEvenIfTheCredentialStays)
{
    connect();
    must(files::remove(credential_file));
    create_directories(credential_file / "in the way");
    client.send(Command::SignOut{});
    EXPECT_THAT(client.follow_connection(), testing::MatchesRegex(".*credential cache delete failed.* Offline"));
    EXPECT_FALSE(has_cookie());
}

TEST_F(Wc3Loop, ASignOutInterruptsARequestAndDropsLateCookies)
{
    connect();
    auto asked = Channel<bool>::unbounded();
    realm->wc3_world().intercept([cue = asked.sender](realm::ClassicLink&, classic::ClassicFrame const& request) {
        return request.header.method == wc3::method::send_message && cue.send(true);
    });
    client.say("anybody?", 0);
    ASSERT_TRUE(asked.receiver.receive_within(120s));

    // As if the user quit before the thread handled the command.
    client.forget_account();
    EXPECT_THAT(client.await<ClientEvent::StatusLine>().text, HasSubstr("interrupted"));
    stage()->player(mira).link->notify(wc3::method::cookie_update, hex("0a 01 42"));
    for (auto const* const line : {"one", "two"}) {
        stage()->say(resident("Kestrel"), square(), line);
        ASSERT_THAT(lines_until(client, line).back(), testing::EndsWith(line))
            << "only running requests are interrupted";
    }
    EXPECT_FALSE(has_credential() || has_cookie());

    client.send(Command::SignOut{});
    EXPECT_EQ(client.follow_connection(), "Offline");
    connect();
    EXPECT_TRUE(has_credential() && has_cookie());
}

TEST_F(Wc3Loop, LivelyResidentsGreetAndAnswer)
{
    realm.reset();
    realm = must(realm::Realm::start(folder / "realm", realm::Residents::Lively));
    connect();
    client.await<ClientEvent::Wc3Chat>([](auto const& told) {
        auto const* const line = std::get_if<wc3::Wc3Activity::ChannelNotice>(&told.activity.what);
        return line && line->text.find("Mira") != std::string::npos;
    });
    client.say("thanks, Kestrel", 0);
    EXPECT_EQ(lines_until(client, "any time").back(), "at 0: Kestrel: any time");
    client.send(Command::Whisper{"Juniper", "bye", {WhisperTarget::Wc3Account{resident("Juniper").account_id}}});
    EXPECT_THAT(lines_until(client, "see you, Mira").back(), testing::StartsWith("from Juniper#"));
}

struct Listening final : LiveFeedRecorder, LiveFeedRecorderFactory {
    explicit Listening(Words& heard) : heard(heard) {}

    std::unique_ptr<LiveFeedRecorder> recorder_for(ProductKind, std::optional<std::string> name) override
    {
        heard.push_back(name.value());
        return std::make_unique<Listening>(heard);
    }
    void on_wc3_activity(wc3::Wc3Activity const& activity) override { heard.push_back(text_of(activity)); }
    void on_wc3_channel_members(wc3::Wc3ChannelRoster const& roster) override { heard.push_back(roster.name); }
    void heartbeat() override { heard.emplace_back("heartbeat"); }
    void end_session() override { heard.emplace_back("end"); }

    Words& heard;
};

TEST_F(Wc3Loop, RecorderReceivesChatRostersHeartbeatsAndTheEnd)
{
    Words heard;
    {
        auto recorded = wc3_setup();
        recorded.recorders = std::make_unique<Listening>(heard);
        TestClient user(std::move(recorded));
        ASSERT_THAT(user.connect(), testing::EndsWith("Done"));
        clock.advance(15s);
        // Each line wakes the loop, which runs its due tasks before it reads the next one.
        for (auto const* const line : {"one", "two"}) {
            stage()->say(resident("Kestrel"), square(), line);
            lines_until(user, line);
        }
    }
    EXPECT_THAT(
        strings::join(heard, "|"),
        testing::MatchesRegex("Mira#[0-9]+\\|Channel service subscribed.\\|entered Town Square with [0-9]+ at 0"
                              "(\\|Town Square)+(\\|heartbeat|\\|at 0: Kestrel: one){2}\\|at 0: Kestrel: two\\|end"));
    EXPECT_EQ(std::ranges::count(heard, "heartbeat"), 1);
}

} // namespace
} // namespace session

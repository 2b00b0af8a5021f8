#include "core/games/scr/attributes.h"
#include "core/session/testing/realm_test_bed.h"
#include "system/files.h"

#include <gmock/gmock.h>

namespace session {
namespace {

using Command = SessionCommand;
using Event = ClientEvent;
using testing::EndsWith;

constexpr auto by_the_web = "Web Web web-sign-in Game Native Chat account Done";
constexpr auto by_the_cache = "Web Web Game Native Chat account Done";

struct Remastered : testing::Test, RealmTestBed {
    TestClient::Setup user(std::string name) const
    {
        return {.home = folder / (name == "Mira" ? "home" : name),
                .profile_file = realm->profile_file(),
                .name = name,
                .clock = clock,
                .product = ProductKind::Remastered};
    }

    realm::Held<realm::ScrStage> stage() { return realm->scr_world().stage(); }
    bool has_credential() const { return files::exists(credential_file); }
    void sign_in_once() { ASSERT_EQ(TestClient(user("Mira")).connect(), by_the_web); }

    /// Makes the realm answer this method with `answer`, or never. The returned channel gets a value for each request.
    Receiver<bool> on(classic::Method method,
                      std::function<void(realm::ClassicLink&, classic::ClassicHeader)> answer = {})
    {
        auto asked = Channel<bool>::unbounded();
        realm->scr_world().intercept([=, cue = asked.sender](auto& link, classic::ClassicFrame const& request) {
            if (request.header.method != method)
                return false;
            if (answer)
                answer(link, request.header);
            (void)cue.send(true);
            return true;
        });
        return std::move(asked.receiver);
    }

    Path const credential_file = user_file("web-credentials-S1.bin");
    realm::Account const account = realm::account_named("Mira");
    TestClient mira{user("Mira")};
};

// Signing in

using RemasteredSignIn = Remastered;

TEST_F(RemasteredSignIn, NeedsTheWebPageOnlyOnce)
{
    EXPECT_EQ(mira.connect(), by_the_web);
    EXPECT_EQ(mira.account, (AccountSummary{account.id, account.battle_tag, std::nullopt, 1}));

    realm->cut_connections();
    EXPECT_THAT(mira.follow_connection(), testing::MatchesRegex(R"(\(.+\) Offline)"));
    realm.reset();
    EXPECT_THAT(mira.connect(), testing::MatchesRegex(R"(Web Web \(.+\) Offline)"));

    realm = must(realm::Realm::start(folder / "realm", realm::Residents::Quiet));
    realm->front_door().follow({.framing = realm::Framing::Split, .result_first = true});
    EXPECT_EQ(mira.connect(), by_the_cache);
}

TEST_F(RemasteredSignIn, UsesTheCredentialOfARunningStarCraft2SignIn)
{
    TestClient starcraft2(setup());
    starcraft2.send(Command::Connect{});
    starcraft2.sign_in_on_the_web(starcraft2.await<Event::WebSignIn>().request);
    mira.send(Command::InstallCredential{starcraft2.await<Event::CredentialMinted>().credential});
    EXPECT_EQ(mira.connect({.authoritative_account_id = account.id}), by_the_cache);
    EXPECT_THAT(starcraft2.follow_connection(), EndsWith("Done"));
}

TEST_F(RemasteredSignIn, RetriesOnlyAfterARejectedCredential)
{
    sign_in_once();
    on(classic::method::auth_session, [](auto& link, auto request) { link.reply(request, {}, 7); });
    EXPECT_EQ(
        mira.connect(),
        "Web Web Game Native (server rejected the request: Authentication.AuthSession failed with status 7) Offline");
    realm->front_door().follow({.games = {ProductKind::Warcraft3}});
    EXPECT_THAT(mira.connect(), EndsWith("logon named no StarCraft: Remastered game account) Offline"));
    EXPECT_TRUE(has_credential());

    realm->front_door().follow({.logon_error = 12});
    auto const refusal = "web-sign-in (authentication error: StarCraft: Remastered logon failed with error 12) Offline";
    EXPECT_EQ(mira.connect(), std::string("Web Web Web ") + refusal);
    realm->front_door().follow({});
    realm->scr_world().intercept({});
    EXPECT_EQ(mira.connect(), by_the_cache) << "every logon was refused";

    must(files::remove(credential_file));
    create_directories(credential_file / "in the way");
    EXPECT_EQ(TestClient(user("Mira")).connect(), by_the_web);
}

TEST_F(RemasteredSignIn, TriesOtherPublicChannelsAndSucceedsWithoutOne)
{
    sign_in_once();
    std::atomic<int> refusals = 1;
    realm->scr_world().intercept([&](auto& link, auto const& request) {
        using namespace scr::message;
        if (request.header.method == scr::method::connect)
            link.reply(request.header,
                       proto::encode(ConnectResponse{{{7, "Attic"}, {9, "Hall", {}, true}, {11, "Den", {}, true}}}));
        else if (request.header.method != scr::method::join_channel)
            return false;
        else if (refusals-- > 0)
            link.reply(request.header, proto::encode(Refusal{"You are banned from that channel."}), 1);
        else
            link.reply(request.header, proto::encode(ChannelEntered{{11, "Den"}}));
        return true;
    });
    mira.send(Command::Connect{});
    EXPECT_EQ(mira.await<Event::ScrChannel>().channel.name, "Den");

    refusals = 2;
    TestClient banned(user("Mira"));
    banned.send(Command::Connect{});
    EXPECT_EQ(banned.await<Event::StatusLine>().text, "server rejected the request: You are banned from that channel.");
    EXPECT_EQ(banned.follow_connection(), "Done");
    banned.send(Command::Whisper{"Brick", "let me in", {WhisperTarget::Name{"Brick"}}});
    EXPECT_EQ(banned.await<Event::ScrWhisperEcho>().text, "let me in");
}

TEST_F(RemasteredSignIn, LimitsTheTimeForFindingAChannel)
{
    sign_in_once();
    std::atomic<int> joins = 0;
    realm->scr_world().intercept([&](auto& link, auto const& request) {
        using namespace scr::message;
        if (request.header.method == scr::method::connect) {
            link.reply(request.header, proto::encode(ConnectResponse{{{11, "Den", {}, true}, {12, "Pit", {}, true}}}));
            return true;
        }
        if (request.header.method != scr::method::join_channel)
            return false;
        ++joins;
        clock.advance(20s);
        link.reply(request.header, {}, 1);
        return true;
    });
    EXPECT_THAT(mira.connect(), EndsWith("Done"));
    EXPECT_EQ(joins, 2);
}

TEST_F(RemasteredSignIn, OpensNoSecondWindowAfterTheUserClosedTheFirst)
{
    must(files::replace(credential_file, as_bytes("stale")));
    mira.send(Command::Connect{});
    (void)mira.await<Event::WebSignIn>().request.reply.send(fail(CoreError::Authentication, "cancelled"));
    EXPECT_EQ(mira.follow_connection(), "(authentication error: cancelled) Offline");

    EXPECT_EQ(mira.connect(), by_the_web);
    EXPECT_EQ(TestClient(user("Mira")).connect(), by_the_cache);
}

TEST_F(RemasteredSignIn, KeepsNoCredentialOfAnotherAccount)
{
    sign_in_once();
    EXPECT_EQ(mira.connect({.authoritative_account_id = 5, .authoritative_battle_tag = "Bo#1"}),
              fmt::format("Web Web Web fresh-web-sign-in (authentication error: StarCraft: Remastered authenticated {} "
                          "({}), but Ombrivantel is signed in as Bo#1 (5)) Offline",
                          account.battle_tag, account.id));
    EXPECT_FALSE(has_credential());

    // Now the chat service, not the front door, names another account.
    realm->scr_world().intercept([](auto& link, auto const& request) {
        bool const is_first = request.header.method == classic::method::auth_session;
        link.reply(request.header, is_first ? proto::encode(scr::message::AuthSessionResponse{5}) : SecretBuffer());
        return true;
    });
    EXPECT_THAT(mira.connect({.authoritative_account_id = account.id}),
                testing::StartsWith("Web Web web-sign-in Game Native Chat (authentication error: "));
    EXPECT_FALSE(has_credential());
}

TEST_F(RemasteredSignIn, TimesOutIfTheChatServiceDoesNotReply)
{
    sign_in_once();
    auto asked = on(scr::method::connect);
    mira.send(Command::Connect{});
    ASSERT_TRUE(asked.receive_within(120s));
    clock.advance(30s);
    EXPECT_THAT(mira.follow_connection(),
                EndsWith("StarCraft: Remastered chat accepted the connection but never answered.) Offline"));
}

// In the chat

struct RemasteredChat : Remastered {
    void SetUp() override { ASSERT_EQ(mira.connect(), by_the_web); }

    static scr::ScrChatMessage next_line(TestClient& client) { return client.await<Event::ScrChat>().message; }

    /// The lines, echoes and status lines up to one that says "end".
    static std::vector<std::string> transcript(TestClient& client)
    {
        static constexpr char const* kinds[] = {"whisper", "talk", "broadcast", "information", "alert", "emote"};
        for (std::vector<std::string> lines;;) {
            auto const event = client.next_event();
            if (auto const* const echo = event.get_if<Event::ScrWhisperEcho>())
                lines.push_back(fmt::format("echo to {}: {}", echo->target, echo->text));
            if (auto const* const status = event.get_if<Event::StatusLine>())
                lines.push_back(status->text);
            if (auto const* const chat = event.get_if<Event::ScrChat>()) {
                auto const& line = chat->message;
                if (line.text == "end")
                    return lines;
                lines.push_back(fmt::format("{} {}{}: {}", kinds[static_cast<int>(line.kind)],
                                            line.outgoing ? "to " : "", line.sender.value_or(""), line.text.value()));
            }
        }
    }

    static scr::ScrChannelSnapshot await_member(TestClient& client, std::string name, auto fits)
    {
        auto const has_such = [&](Event::ScrChannel const& told) {
            return std::ranges::any_of(told.channel.members, [&](auto& one) { return one.name == name && fits(one); });
        };
        return client.await<Event::ScrChannel>(has_such).channel;
    }
};

TEST_F(RemasteredChat, TwoUsersSeeEachLineOnce)
{
    TestClient noor(user("Noor"));
    ASSERT_EQ(noor.connect(), by_the_web);
    auto const noors = realm::account_named("Noor");

    mira.say(" hello ");
    mira.send(Command::ScrSetStatus{"/me waves"});
    mira.send(Command::Whisper{"ignored", "by name", {WhisperTarget::Name{"noor"}}});
    mira.send(Command::Whisper{"Noor", "by peer", {WhisperTarget::MemberId{1}}});
    mira.send(Command::Whisper{"ignored", "by account", {WhisperTarget::AccountId{noors.id}}});
    mira.send(Command::ScrSetStatus{"/w Noor by command"});
    mira.send(Command::Whisper{"", "lost", {WhisperTarget::Name{"Halcyon"}}});
    mira.say("two\nlines");
    mira.leave(0);
    mira.say("end");

    EXPECT_THAT(transcript(mira),
                testing::ElementsAre("talk Mira:  hello ", "emote Mira: waves", "echo to noor: by name",
                                     "echo to Noor: by peer", "whisper to " + noors.battle_tag + ": by account",
                                     "whisper to Noor: by command",
                                     "server rejected the request: That user is not logged on.",
                                     "classic protocol error: chat message is empty, too long, or contains controls"));
    EXPECT_THAT(transcript(noor),
                testing::ElementsAre("talk Mira:  hello ", "emote Mira: waves", "whisper Mira: by name",
                                     "whisper Mira: by peer", "whisper " + account.battle_tag + ": by account",
                                     "whisper Mira: by command"));

    auto const is_away = [](auto& member) { return scr::attributes::presence_of(member) == scr::ScrPresence::Away; };
    mira.send(Command::ScrSetStatus{"/away"});
    await_member(mira, "Mira", is_away);
    await_member(noor, "Mira", is_away);
    mira.send(Command::ScrSetStatus{"/away"});
    await_member(noor, "Mira", std::not_fn(is_away));
}

TEST_F(RemasteredChat, RefusedLinesComeBackAsTyped)
{
    auto const too_long = "/w Halcyon " + std::string(10'000, 'a');
    mira.send(Command::ScrSetStatus{too_long});
    mira.say("two\nlines");
    mira.send(Command::Whisper{"Halcyon", "lost", {WhisperTarget::Name{"Halcyon"}}});

    ASSERT_EQ(mira.await<Event::LineRefused>().text, too_long);
    EXPECT_EQ(mira.await<Event::LineRefused>().text, "two\nlines");
    EXPECT_EQ(mira.await<Event::WhisperRefused>().text, "lost");

    // The service accepts both commands, and reports their outcome in separate messages.
    mira.send(Command::ScrSetStatus{"/w Halcyon psst"});
    mira.send(Command::ScrSetStatus{"/away"});
    EXPECT_EQ(next_line(mira).text, "That user is not logged on.");
    EXPECT_EQ(mira.await<Event::LineRefused>().text, "/w Halcyon psst");
    EXPECT_EQ(next_line(mira).text, "You are now marked as being away.");
    mira.say("two\nlines");
    EXPECT_EQ(mira.await<Event::LineRefused>().text, "two\nlines");
}

TEST_F(RemasteredChat, LinesAreReportedInTheChannelWhereTheyWereSent)
{
    auto const say = [](auto& link, std::string text) {
        link.notify(scr::method::message_received, proto::encode(scr::message::MessageReceived{1, "Brick", text}));
    };
    realm->scr_world().intercept([say](auto& link, auto const& request) {
        if (request.header.method == scr::method::join_channel)
            say(link, "said while the join waited");
        if (request.header.method == scr::method::send_message) {
            say(link, "said before the move");
            link.notify(scr::method::channel_entered, proto::encode(scr::message::ChannelEntered{{7, "Attic"}}));
            say(link, "said after the move");
        }
        return false;
    });
    mira.send(Command::ScrJoin{"Den"});
    mira.say("typed while the join waited");
    mira.send(Command::ScrSetStatus{"/me waits too", mira.audiences[0]});

    std::string channel = "Public Chat 1";
    std::vector<std::string> told;
    while (told.size() < 6) {
        auto const event = mira.next_event();
        if (auto const* const entered = event.get_if<Event::ScrChannel>())
            channel = entered->channel.name;
        if (auto const* const line = event.get_if<Event::ScrChat>())
            told.push_back(channel + ": " + line->message.text.value());
        if (auto const* const refused = event.get_if<Event::LineRefused>())
            told.push_back("refused: " + refused->text);
        if (told.size() == 3 && channel == "Den")
            mira.say("mine");
    }
    EXPECT_THAT(told, testing::ElementsAre("Public Chat 1: said while the join waited",
                                           "refused: typed while the join waited", "refused: /me waits too",
                                           "Den: said before the move", "Den: mine", "Attic: said after the move"));
}

TEST_F(RemasteredChat, AvatarsArriveAndFriendsComeAndGo)
{
    auto const has_kestrel = [](scr::ScrFriendStatus status) {
        auto const& kestrel = realm::resident_named("Kestrel");
        return [wanted = scr::ScrFriend{kestrel.battle_tag(), {}, kestrel.account_id(), status}](auto const& told) {
            return std::ranges::count(told.friends, wanted) == 1;
        };
    };
    mira.await<Event::ScrFriends>(has_kestrel(scr::ScrFriendStatus::Online));
    auto const channel = await_member(mira, "Kestrel", [](auto& member) { return member.avatar.has_value(); });
    EXPECT_EQ(channel.name, "Public Chat 1");
    EXPECT_EQ(scr::attributes::avatar_text(channel.members.front()), "avatar_terran_marine");

    stage()->set_mood(*stage()->find("Kestrel"), realm::Mood::Offline);
    mira.await<Event::ScrFriends>(has_kestrel(scr::ScrFriendStatus::Offline));
}

TEST_F(RemasteredChat, JoinsByIdOnlyIfTheTextIsANumber)
{
    auto const join = [&](std::string wish, std::string name) {
        mira.send(Command::ScrJoin{wish});
        return mira.await<Event::ScrChannel>([&](auto& told) { return told.channel.name == name; }).channel;
    };
    EXPECT_FALSE(join(" 4294967296\u3000", "4294967296").is_public);
    EXPECT_EQ(join("-9", "-9").members.size(), 1U);
    EXPECT_EQ(join(" +9 ", "Public Chat 1").id, 9U);

    mira.send(Command::ScrJoin{"4294967295"});
    EXPECT_EQ(mira.await<Event::StatusLine>().text, "server rejected the request: That channel does not exist.");
    EXPECT_EQ(mira.await<Event::ScrChannel>().channel.id, 9U);

    stage()->throw_out(*stage()->find("Mira"));
    EXPECT_EQ(next_line(mira).text, "You are no longer in Public Chat 1.");
    mira.send(Command::ScrJoin{"9"});
    await_member(mira, "Mira", [](auto&) { return true; });
}

TEST_F(RemasteredChat, SurvivesAMalformedNotificationButNotAMalformedFrame)
{
    {
        auto const held = stage();
        auto& link = *held->find("Mira")->link;
        link.notify(scr::method::member_joined, hex("12 7F"));
        held->say(*held->find("Brick"), "last words");
        link.send(hex("00"));
    }
    EXPECT_EQ(next_line(mira).text, "last words");
    EXPECT_THAT(mira.follow_connection(), EndsWith("shorter than its two-byte length prefix) Offline"));
}

TEST_F(RemasteredChat, PingsEachMinuteAndEndsWhenThatFails)
{
    on(scr::method::ping, [](auto& link, auto request) { link.reply(request, {}, 2); });
    clock.advance(59s);
    mira.say("still here");
    EXPECT_EQ(next_line(mira).text, "still here");
    clock.advance(1s);
    mira.leave(0);
    EXPECT_THAT(mira.follow_connection(), EndsWith("Authentication.Ping failed with status 2) Offline"));
}

TEST_F(RemasteredChat, AlwaysDisconnectsButOnlyASignOutDeletesTheCredential)
{
    auto farewells = on(scr::method::disconnect, [](auto& link, auto request) { link.reply(request, {}); });
    mira.send(Command::Disconnect{});
    EXPECT_EQ(mira.connect(), by_the_cache);
    mira.send(Command::Shutdown{});
    EXPECT_EQ(mira.connect(), by_the_cache);
    mira.send(Command::SignOut{});
    EXPECT_EQ(mira.follow_connection(), "Offline");
    EXPECT_FALSE(has_credential());
    for (int count = 0; count < 3; ++count)
        EXPECT_TRUE(farewells.receive_within(120s));
}

} // namespace
} // namespace session

#include "core/games/sc2/chat/names.h"
#include "core/games/sc2/chat/testing/chat_fixture.h"
#include "core/games/sc2/native/stream.h"
#include "core/testing/hostile_texts.h"
#include "realm/records/encode.h"
#include "realm/sc2/portrayal.h"
#include "system/unicode.h"

#include <gmock/gmock.h>

namespace sc2::chat {
namespace {

namespace request = realm::request;
using testing::ElementsAre;
using testing::IsEmpty;

class Sc2Chat : public ChatFixture {
protected:
    MemberEntry member(std::string_view shown_as)
    {
        auto const rosters = session->member_snapshot();
        for (auto const& member : rosters.at(0).members) {
            if (member_display_name(member) == shown_as)
                return member;
        }
        throw std::runtime_error("not in the first channel: " + std::string(shown_as));
    }
};

TEST_F(Sc2Chat, CoversASessionFromSignInToDisconnect)
{
    settle_in();
    auto& kestrel = the("Kestrel");

    must(session->join(strategy));
    EXPECT_THAT(settle(), ElementsAre("1: joined public:1030", "1: roster of 8"));

    must(session->send_chat(0, "good evening"));
    EXPECT_THAT(settle(), ElementsAre("0: Mira: good evening"));
    stage()->say(kestrel, room(general), "o/");
    stage()->say(the("Orbital"), room(strategy), "drones");
    stage()->whisper(kestrel, mira(), "2v2?");
    EXPECT_THAT(settle(), ElementsAre("0: <NITE> Kestrel: o/", "1: <MULE> Orbital: drones", "from Kestrel: 2v2?"));
    must(whisper({WhisperTarget::Name{"kestrel"}}, "Kestrel", "sure"));
    EXPECT_THAT(settle(), ElementsAre("to Kestrel: sure"));

    auto& party = stage()->invite_to_party(kestrel, mira());
    EXPECT_THAT(settle(), ElementsAre("255: roster of 2", "invited to party 2 by <NITE> Kestrel"));
    must(answer_invitation(2, true));
    EXPECT_THAT(settle(), ElementsAre("255: joined party", "255: roster of 2"));
    EXPECT_EQ(mira_in(party)->party_status, PartyMemberStatus::Online);
    must(session->send_chat(party_slot, "ready"));
    stage()->say(kestrel, party, "go");
    EXPECT_THAT(settle(), ElementsAre("255: Mira: ready", "255: <NITE> Kestrel: go"));

    stage()->invite_to_club(mira(), realm::club_id::war_council);
    EXPECT_THAT(settle(), ElementsAre("invited to club 7002", "club 7002 is War Council"));
    must(session->answer_club_invitation(7002, true));
    EXPECT_THAT(settle(), ElementsAre("own club 7001 is Night Shift", "own club 7002 is War Council",
                                      "club 7001 is Night Shift", "club 7002 is War Council"));

    must(session->search_clubs("barcraft"));
    EXPECT_THAT(settle(), ElementsAre("found 1 clubs", "club 7004 is Harbour Barcraft Club"));
    EXPECT_EQ(last<ClubDetails>(), (ClubDetails{7004, "Harbour Barcraft Club", 1, 2, false, 96, 0}));

    auto const slots = [&] {
        std::vector<int> slots;
        for (auto const& roster : session->member_snapshot())
            slots.push_back(roster.channel_slot);
        return slots;
    };
    EXPECT_THAT(slots(), ElementsAre(0, 1, party_slot));
    must(session->leave(1));
    must(session->leave(party_slot));
    EXPECT_THAT(settle(), IsEmpty());
    EXPECT_THAT(slots(), ElementsAre(0));
    EXPECT_THAT(stage()->rooms_of(mira()), ElementsAre(&room(general)));

    stage()->visitor_of(mira())->cut();
    EXPECT_EQ(end_of_session().detail(), "native Battle.net connection closed");
}

TEST_F(Sc2Chat, RefusedRequestsSendNothingAndKeepTheSessionOpen)
{
    settle_in();
    std::string const long_name(32, 'n');
    std::string const long_line(256, 'x');
    auto const too_long = "generated native string exceeds its schema bound";
    WhisperTarget const not_yet_known{WhisperTarget::ToonName{the("Tumbleweed").toon_name()}};
    tell(ChatJoin{.success = true, .channel_index = 3, .member_handle = 1, .channel_type = 4, .channel_name_id = 1031});
    EXPECT_THAT(settle(), ElementsAre("3: joined public:1031"));

    std::pair<CoreResult<>, std::string> const refusals[] = {
        {session->send_chat(0, long_line), too_long},
        {session->send_chat(3, "early"), "chat is not ready to send messages"},
        {session->send_chat(5, "hi"), "chat channel is not joined"},
        {session->send_chat(party_slot, "hi"), "party channel is not joined"},
        {session->leave(5), "chat channel is not joined"},
        {session->leave(party_slot), "party channel is not joined"},
        {session->join(ConversationKey::Private{long_name}), too_long},
        {session->join(ConversationKey::Party{}), "party channels are joined by invitation"},
        {whisper(not_yet_known, "Tumbleweed", long_line), too_long},
        {whisper(not_yet_known, "Tumbleweed", " \t"), "whisper body cannot be empty"},
        {whisper({WhisperTarget::Wc3Account{1}}, "Orc", "hi"), "WC3 whisper target cannot be used on StarCraft II"},
        {answer_invitation(7, true), "That invitation is no longer open."},
        {session->answer_club_invitation(7002, true), "that group invitation is no longer pending"},
    };
    for (auto const& [result, text] : refusals)
        EXPECT_EQ(error_text(result), "native protocol error: " + text);

    must(session->send_chat(0, "still here"));
    EXPECT_THAT(settle(), ElementsAre("refused private:" + long_name, "refused party", "0: Mira: still here"));
    EXPECT_EQ(requests<request::Say>().size(), 1);
    EXPECT_EQ(requests<request::Join>().size(), 1);
    EXPECT_THAT(requests<request::ResolveName>(), IsEmpty());
}

TEST_F(Sc2Chat, SanitizesTextsForDisplayButNotForAddressing)
{
    settle_in();
    for (auto const& [label, raw, shown] : hostile_texts()) {
        SCOPED_TRACE(label);
        // Invalid UTF-8 is replaced when the record is read.
        auto const sent = unicode::repaired(raw);
        ToonFullName const stranger{1, 1, 1, sent};
        FriendEntry const listed{{FriendIdentity::Account{5}}, sent, "Ann " + sent, sent};
        tell(ChatMembership{0, false, {{.member_handle = 77, .presence_id = 9077, .toon_name = stranger}}});
        tell(ChatMessage{0, 77, sent});
        tell(ChatInvite{3, 4, 9077});
        tell(ClubInfo{{{102, sent}}});
        tell(ChatWhisper{stranger, sent});
        tell(ChatWhisperEcho{{stranger, sent}});
        tell(FriendsPage{{{FriendUpdateOperation::Modify, listed}}});
        tell(AccountBlockPage{{{6, sent, "Ann " + sent}}});
        auto const texts = settle();
        for (auto const* const told : {"0: {} comes", "0: {0}: {0}", "invited to party 4 by {}", "club 102 is {}",
                                       "from {0}: {0}", "to {0}: {0}"})
            EXPECT_THAT(texts, testing::Contains(fmt::format(fmt::runtime(told), shown)));
        EXPECT_EQ(last<Whisper>().correspondent, (Whisper::Correspondent{shown, {WhisperTarget::ToonName{stranger}}}));
        EXPECT_THAT(last<FriendsSnapshot>().friends,
                    testing::Contains(testing::AllOf(testing::Field(&FriendSnapshotEntry::name, shown),
                                                     testing::Field(&FriendSnapshotEntry::full_name, "Ann " + shown),
                                                     testing::Field(&FriendSnapshotEntry::note, shown))));
        EXPECT_THAT(last<BlockList>().entries, testing::Contains(BlockedAccount{shown, "Ann " + shown, 6}));
        tell(ChatMembership{0, false, {{MembershipChangeKind::Leave, 77}}});
    }
}

TEST_F(Sc2Chat, MembersShowTheirPresenceTagAndPortrait)
{
    settle_in();
    EXPECT_EQ(member("<NITE> Kestrel").presence_detail, (PortraitRef{0, 3}));
    EXPECT_EQ(member("<MULE> Dropship").presence_detail, (PortraitRef{10, 27})) << "known from the profile alone";
    EXPECT_EQ(member("FreshSpawn").presence_detail, std::nullopt);
    EXPECT_EQ(member("Voidwalker").presence, PresenceKind::InGame);

    stage()->set_presence(the("Brick"), PresenceKind::Away);
    EXPECT_THAT(settle(), ElementsAre("0: roster of 24"));
    EXPECT_EQ(member("Brick").presence, PresenceKind::Away);

    stage()->set_presence(the("Kestrel"), PresenceKind::Available);
    EXPECT_THAT(settle(), IsEmpty()) << "nothing has changed";
    stage()->set_presence(the("Halcyon"), PresenceKind::Busy);
    EXPECT_THAT(settle(), ElementsAre("7 friends"));
    EXPECT_EQ(last<FriendsSnapshot>().friends.at(0),
              (FriendSnapshotEntry{.name = "Halcyon",
                                   .portrait = PortraitRef{12, 17},
                                   .presence = PresenceKind::Busy,
                                   .target = {WhisperTarget::AccountId{the("Halcyon").account_id}},
                                   .toon_name = the("Halcyon").toon_name()}));
}

TEST_F(Sc2Chat, ReportsJoinsLeavesAndABanOfTheUser)
{
    settle_in();
    stage()->enter(the("Tumbleweed"), room(general));
    stage()->leave(the("Moth"), room(general));
    EXPECT_THAT(settle(),
                ElementsAre("0: Tumbleweed comes", "0: roster of 25", "0: <NITE> Moth goes", "0: roster of 24"));
    EXPECT_EQ(member_display_name(last<RosterUpdate>().members.back()), "Tumbleweed");

    tell(ChatMessage{0, 999, "boo"});
    stage()->put_out(mira(), room(general), banned_reason);
    EXPECT_THAT(settle(), ElementsAre("0: User 999: boo", "0: removed (315)"));
    EXPECT_EQ(session->audience_key(0), "") << "the user isn't in the channel";
}

TEST_F(Sc2Chat, DropsOneEchoOfEachSentLineForTenSeconds)
{
    settle_in();
    swallow<request::Say>();
    auto const copy = [&](std::string const& text) { stage()->say(mira(), room(general), text); };

    must(session->send_chat(0, "one"));
    must(session->send_chat(0, "two"));
    EXPECT_THAT(settle(), ElementsAre("0: Mira: one", "0: Mira: two"));
    clock.advance(10s);
    stage()->say(the("Brick"), room(general), "one");
    copy("one");
    EXPECT_THAT(settle(), ElementsAre("0: Brick: one"));
    copy("one");
    EXPECT_THAT(settle(), ElementsAre("0: Mira: one"));
    clock.advance(1ms);
    copy("two");
    EXPECT_THAT(settle(), ElementsAre("0: Mira: two"));

    auto const handle = mira_in(room(general))->handle;
    must(session->send_chat(0, "three"));
    must(session->leave(0));
    must(session->join(ConversationKey::Private{"Den"}));
    settle();
    tell(ChatMessage{0, handle, "three"});
    EXPECT_THAT(settle(), ElementsAre(fmt::format("0: User {}: three", handle)))
        << "the slot now belongs to another conversation";
}

TEST_F(Sc2Chat, SentTextIsUndeliveredWhileItsEchoMayStillArrive)
{
    settle_in();
    swallow<request::Say>();
    auto const undelivered = [this] {
        Texts texts;
        for (auto const& line : session->undelivered().lines)
            texts.push_back(fmt::format("{} to {}", line.text, line.audience.name));
        for (auto const& whisper : session->undelivered().whispers)
            texts.push_back(fmt::format("{} to {}", whisper.text, whisper.peer));
        return texts;
    };
    must(session->send_chat(0, "turned down", {"public:1028", "General"}));
    must(whisper({WhisperTarget::Name{"Late"}}, "Late", "welcome"));
    EXPECT_THAT(undelivered(), ElementsAre("turned down to General", "welcome to Late"));

    clock.advance(11s);
    settle();
    EXPECT_THAT(undelivered(), IsEmpty()) << "the echo is overdue, and the whisper has failed";
    must(session->send_chat(0, "into the silence", {"public:1028", "General"}));
    clock.advance(11s);
    EXPECT_THAT(undelivered(), ElementsAre("into the silence to General"));
    must(session->leave(0));
    EXPECT_THAT(undelivered(), ElementsAre("into the silence to General"));
}

TEST_F(Sc2Chat, ReturnsExactlyTheLinesThatReachedNobody)
{
    settle_in();
    must(session->join(strategy));
    settle();
    on<request::Say>([&](auto const& line) {
        if (line.body == "too late")
            stage()->put_out(mira(), room(general), 0);
        if (line.body == "too rude")
            tell(CommandResponse{request_route::chat_message.command, realm::error_code::not_exists});
        return line.body == "too rude" ? Handling::Swallowed : Handling::AsUsual;
    });
    auto const refused = [&] {
        Texts texts;
        for (auto const& line : session->take_refused_lines())
            texts.push_back(fmt::format("{} to {}", line.text, line.audience.name));
        return texts;
    };

    must(session->send_chat(1, "drones", {"public:1030", "Strategy"}));
    must(session->send_chat(0, "too rude", {"public:1028", "General"}));
    must(session->send_chat(1, "too rude to heed", {"public:1030", "Strategy"}));
    settle();
    EXPECT_THAT(refused(), ElementsAre("too rude to General"));

    must(session->send_chat(1, "same words", {"public:1030", "Strategy"}));
    must(session->send_chat(0, "too late", {"public:1028", "General"}));
    must(session->send_chat(0, "same words", {"public:1028", "General"}));
    must(session->send_chat(1, "overlords", {"public:1030", "Strategy"}));
    must(session->join(ConversationKey::Private{"Den"}));
    EXPECT_THAT(settle(), testing::Contains("0: joined private:Den"));
    EXPECT_THAT(refused(), ElementsAre("too late to General", "same words to General"));

    must(session->send_chat(1, "bye", {"public:1030", "Strategy"}));
    must(session->send_chat(1, "too rude", {"public:1030", "Strategy"}));
    must(session->leave(1));
    must(session->send_chat(0, "anybody here?", {"private:Den", "Den"}));
    EXPECT_EQ(settle().size(), 4) << "three lines and a refusal";
    EXPECT_THAT(refused(), ElementsAre("too rude to Strategy")) << "although the user has left the channel";
    EXPECT_TRUE(session->undelivered().lines.empty());
}

/// Sends records in bursts, so that they pile up in the client's buffer.
class Sc2Crowd : public ChatFixture {
protected:
    void SetUp() override
    {
        crowd = stage()->populate(room(general), 300);
        settle_in();
    }

    void line_up(NativeRecord record) { append(burst_, must(realm::encode_record(std::move(record)))); }

    void line_up_presence(realm::Person& person, PresenceKind presence)
    {
        auto const held = stage();
        person.presence = presence;
        line_up(realm::presence_of(person));
    }

    void send_burst(ByteView tail = {})
    {
        append(burst_, tail);
        stage()->visitor_of(mira())->tell_bytes(std::exchange(burst_, {}));
    }

    static auto busy_in(RosterUpdate const& roster)
    {
        return std::ranges::count(roster.members, PresenceKind::Busy, &MemberEntry::presence);
    }

    std::vector<realm::Person*> crowd;

private:
    Bytes burst_;
};

TEST_F(Sc2Crowd, BatchesRosterUpdatesButKeepsThemCurrentForChatLines)
{
    auto const busy_before = busy_in(last<RosterUpdate>());
    for (auto* person : crowd)
        line_up_presence(*person, PresenceKind::Away);
    line_up(ChatMessage{0, room(general).members.at(crowd.back()->id).handle, "gone fishing"});
    for (auto* person : crowd)
        line_up_presence(*person, PresenceKind::Busy);
    send_burst();

    EXPECT_LT(settle().size(), crowd.size());
    EXPECT_EQ(last<Message>().sender.presence, PresenceKind::Away);
    EXPECT_EQ(busy_in(last<RosterUpdate>()) - busy_before, 300);
}

TEST_F(Sc2Crowd, IncompleteRecordDoesNotDelayRosterUpdate)
{
    line_up_presence(*crowd.front(), PresenceKind::Busy);
    send_burst(hex("4b"));

    auto event = must(session->pump_inbound());
    while (!std::holds_alternative<RosterUpdate>(event))
        event = must(session->pump_inbound());
    EXPECT_EQ(busy_in(std::get<RosterUpdate>(event)), busy_in(last<RosterUpdate>()) + 1);
}

TEST_F(Sc2Chat, ReportsEachJoinResultWithTheRequestedKey)
{
    settle_in();
    must(session->join(ConversationKey::Public{realm::channel_id::tournament}));
    must(session->join(ConversationKey::Club{realm::club_id::war_council}));
    must(session->join(ConversationKey::Private{"Den"}));
    EXPECT_THAT(settle(), ElementsAre("refused public:1033 (10000)", "refused club:7002 (11002)",
                                      "1: joined private:Den", "1: roster of 1"));

    tell(ChatJoin{.success = true, .channel_index = 4, .member_handle = 9, .channel_type = 1});
    tell(ChatJoin{.reason = 3, .token = 1});
    EXPECT_THAT(settle(), ElementsAre("refused ? (3)")) << "a channel without a name is not reported";
}

TEST_F(Sc2Chat, GrantingAnotherPublicChannelEndsTheSession)
{
    settle_in();
    on<request::Join>([&](auto const& join) {
        tell(ChatJoin{true, 1, 1, 4, 1031, 1, std::nullopt, join.token});
        return Handling::Swallowed;
    });
    must(session->join(strategy));
    EXPECT_EQ(end_of_session().detail(), "Battle.net joined public channel 1031 after 1030 was requested");
}

TEST_F(Sc2Chat, LargeChannelListsAllMembersAndItsLinesCauseNoOtherEvents)
{
    auto const crowd = stage()->populate(room(strategy), 2000);
    settle_in(strategy);
    auto const roster = session->member_snapshot().at(0);
    ASSERT_EQ(roster.members.size(), 2008);
    EXPECT_EQ(roster.members[2006].display_name, crowd.back()->toon_name().name);
    EXPECT_EQ(roster.members[2006].presence_detail, crowd.back()->portrait);

    Texts said;
    for (auto const* speaker : crowd) {
        stage()->say(*speaker, room(strategy), "hi");
        said.push_back("0: " + speaker->name + ": hi");
    }
    EXPECT_EQ(settle(), said);
}

TEST_F(Sc2Chat, SilenceIsATimeoutAndShutdownDisconnects)
{
    settle_in();
    session->connection().set_read_timeout(0s);
    auto const nothing = session->pump_inbound();
    ASSERT_FALSE(nothing);
    EXPECT_TRUE(nothing.error().is_timeout());

    std::move(*session).shutdown();
    for (auto const end = real_clock().now() + 60s; stage()->visitor_of(mira()) && real_clock().now() < end;)
        std::this_thread::yield();
    EXPECT_THAT(stage()->rooms_of(mira()), IsEmpty());
}

} // namespace
} // namespace sc2::chat

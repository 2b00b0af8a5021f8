#include "core/games/sc2/chat/testing/chat_fixture.h"
#include "core/games/sc2/chat/testing/event_text.h"
#include "core/games/sc2/native/records/error_codes.h"

#include <gmock/gmock.h>

namespace sc2::chat {
namespace {

namespace request = realm::request;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

struct Sc2Whispers : ChatFixture {
    WhisperTarget stranger(std::string_view name) { return {WhisperTarget::ToonName{the(name).toon_name()}}; }

    /// The target of the friend with this name in the friends list.
    WhisperTarget listed(std::string_view name)
    {
        for (auto const& entry : last<FriendsSnapshot>().friends)
            if (entry.name == name)
                return entry.target;
        throw std::runtime_error("no friend: " + std::string(name));
    }
};

TEST_F(Sc2Whispers, SendToThePresenceIdForEveryKindOfTarget)
{
    settle_in();
    // The last three are offline or in none of Mira's channels, so they have to be looked up.
    std::pair<char const*, WhisperTarget> const cases[] = {
        {"Brick", stranger("Brick")},
        {"Juniper", {WhisperTarget::AccountId{the("Juniper").account_id}}},
        {"Tinker", {WhisperTarget::Name{"TINKER"}}},
        {"Marrow", {WhisperTarget::Toon{the("Marrow").toon()}}},
        {"Orbital", stranger("Orbital")},
        {"Halcyon", {WhisperTarget::Name{"halcyon"}}},
        {"OldGuard", {WhisperTarget::Name{"OldGuard"}}},
    };
    for (auto const& [name, target] : cases) {
        SCOPED_TRACE(name);
        must(whisper(target, name, "  hello\n"));
        if (the(name).name == "Brick") {
            EXPECT_EQ(event_text(must(session->pump_inbound())), "to Brick: hello") << "sent without a lookup";
            continue;
        }
        auto texts = settle();
        std::erase(texts, "7 friends");
        Texts expected{fmt::format("to {}: hello", name)};
        if (!the(name).is_online())
            expected.push_back(
                fmt::format("not to {}: {}", name, battlenet_error_text(realm::error_code::target_offline)));
        EXPECT_EQ(texts, expected);
        EXPECT_EQ(requests<request::Whisper>().back().presence_id, the(name).id);
    }
}

TEST_F(Sc2Whispers, ShowASentWhisperOnceForAnySpellingOfThePeer)
{
    settle_in();
    auto& brick = the("Brick");
    must(whisper(stranger("Brick"), "bRICK#1234", "hi"));
    EXPECT_THAT(settle(), ElementsAre("to bRICK#1234: hi"));

    stage()->whisper(mira(), brick, "hi");
    EXPECT_THAT(settle(), ElementsAre("to Brick: hi")) << "sent from the game, so it was not shown yet";

    auto& jane = stage()->add({.name = "Zeal", .relation = realm::Relation::AccountFriend, .battle_tag = "Jane#12"});
    settle();
    must(whisper({WhisperTarget::AccountId{jane.account_id}}, "Jane#12", "hi"));
    EXPECT_THAT(settle(), ElementsAre("to Jane#12: hi")) << "although the copy has the character's name";
    EXPECT_TRUE(session->undelivered().whispers.empty());
}

TEST_F(Sc2Whispers, IdentifyTheCorrespondentInBothDirections)
{
    auto& namesake = stage()->add({.name = "Juniper"});
    settle_in();

    struct Case {
        realm::Person& from;
        std::string shown_as;
        WhisperTarget person;
    };
    Case const cases[] = {
        {the("Kestrel"), "Kestrel", listed("Kestrel")},
        {the("Tinker"), "Tinker", listed("Tinker")}, // A friend whose character's name has to be requested.
        {the("Juniper"), "Juniper", listed("Juniper")},
        {namesake, namesake.toon_name().name, {WhisperTarget::ToonName{namesake.toon_name()}}},
        {the("Orbital"), the("Orbital").toon_name().name, stranger("Orbital")},
    };
    for (auto const& [from, shown_as, person] : cases) {
        SCOPED_TRACE(shown_as);
        Whisper::Correspondent const correspondent{shown_as, person};
        stage()->whisper(from, mira(), "hello");
        settle();
        EXPECT_EQ(last<Whisper>(), (Whisper{from.name, "hello", false, correspondent}));

        must(whisper(person, shown_as, "yourself", 7));
        settle();
        EXPECT_EQ(last<Whisper>(), (Whisper{shown_as, "yourself", true, correspondent, 7}));
        EXPECT_EQ(requests<request::Whisper>().back().presence_id, from.id);
        EXPECT_TRUE(session->undelivered().whispers.empty());
    }
    EXPECT_EQ(listed("Tinker"), cases[1].person) << "the target stays the same when the character becomes known";
}

TEST_F(Sc2Whispers, WaitUntilTheirSenderIsIdentifiedOrTheWaitTimesOut)
{
    settle_in();
    swallow<request::ResolveName>();
    auto const tinker = the("Tinker").toon_name();
    stage()->whisper(the("Tinker"), mira(), "one");
    stage()->whisper(the("Kestrel"), mira(), "hi");
    stage()->whisper(the("Tinker"), mira(), "two");
    EXPECT_THAT(settle(), ElementsAre("from Kestrel: hi"));
    tell(ToonNameResolved{.name = tinker, .handle = the("Tinker").toon()});
    EXPECT_THAT(settle(), ElementsAre("7 friends", "from Tinker: one", "from Tinker: two"));
    EXPECT_EQ(last<FriendsSnapshot>().friends.at(5).toon_name, tinker);

    stage()->whisper(the("Orbital"), mira(), "three");
    settle();
    EXPECT_EQ(session->next_due(), clock.now() + 10s);
    clock.advance(9999ms);
    stage()->whisper(the("Orbital"), mira(), "four");
    EXPECT_THAT(settle(), IsEmpty());
    clock.advance(1ms);
    EXPECT_THAT(settle(), ElementsAre("from Orbital: three", "from Orbital: four")) << "the lookup was not answered";
    stage()->whisper(the("Orbital"), mira(), "still there?");
    EXPECT_THAT(settle(), ElementsAre("from Orbital: still there?")) << "later whispers do not wait";

    stage()->whisper(the("Parsec"), mira(), "five");
    settle();
    stage()->visitor_of(mira())->cut();
    end_of_session();
    EXPECT_EQ(event_text(session->take_events().at(0)), "from Parsec: five");
}

TEST_F(Sc2Whispers, RefusalIsReportedForTheRefusedWhisper)
{
    settle_in();
    must(whisper(listed("Tinker"), "Tinker", "psst", 1));
    must(whisper(listed("OldGuard"), "OldGuard", "psst", 2));
    must(whisper(listed("Kestrel"), "Kestrel", "psst", 3));
    settle();
    EXPECT_EQ(last<WhisperFailed>(),
              (WhisperFailed{"OldGuard", battlenet_error_text(realm::error_code::target_offline), "psst", 2}));
    EXPECT_TRUE(session->undelivered().whispers.empty());
}

TEST_F(Sc2Whispers, AreNotSentToAnAmbiguousName)
{
    auto& general = stage()->channel(ConversationKey::general());
    for (auto const* const name : {"larvae", "kestrel"})
        stage()->enter(stage()->add({.name = name}), general);
    settle_in();

    must(whisper({WhisperTarget::Name{"Brick"}}, "Brick", "as I was saying"));
    for (auto const* const name : {"Larvae", "Kestrel"})
        must(whisper({WhisperTarget::Name{name}}, name, "which of you?"));
    ASSERT_THAT(settle(), ElementsAre("to Brick: as I was saying"));
    EXPECT_EQ(requests<request::Whisper>().back().presence_id, the("Brick").id);
}

TEST_F(Sc2Whispers, ShareALookupAndKeepTheirOrderWhileWaiting)
{
    settle_in();
    auto nobody = the("Orbital").toon_name();
    nobody.name = "Nobody#1";
    for (auto const* peer : {"first", "second"}) {
        must(whisper(stranger("Orbital"), "Orbital", peer));
        must(whisper({WhisperTarget::ToonName{nobody}}, peer, "hello?"));
    }
    auto const error = battlenet_error_text(realm::error_code::not_exists);
    EXPECT_THAT(settle(), ElementsAre("not to first: " + error, "not to second: " + error, "to Orbital: first",
                                      "to Orbital: second"));
    EXPECT_EQ(requests<request::ResolveName>().size(), 2);
    EXPECT_EQ(requests<request::WatchPresence>().size(), 1);

    must(whisper({WhisperTarget::ToonName{nobody}}, "third", "hello?"));
    EXPECT_THAT(settle(), ElementsAre("not to third: " + error));
}

TEST_F(Sc2Whispers, WaitTenSecondsForTheirAddressee)
{
    settle_in();
    must(whisper({WhisperTarget::Name{"Late"}}, "Late", "welcome"));
    must(whisper({WhisperTarget::Name{"Never"}}, "Never", "hello?"));
    clock.advance(9999ms);
    EXPECT_THAT(settle(), IsEmpty());

    stage()->add({.name = "Late", .relation = realm::Relation::AccountFriend});
    EXPECT_THAT(settle(), testing::Contains("to Late: welcome"));
    clock.advance(1ms);
    EXPECT_THAT(settle(), ElementsAre("not to Never: Battle.net identity could not be resolved"));
}

TEST_F(Sc2Whispers, RepeatALookupThatWasNotAnswered)
{
    settle_in();
    bool is_ignored = true;
    on<request::ResolveName>(
        [&](auto const&) { return std::exchange(is_ignored, false) ? Handling::Swallowed : Handling::AsUsual; });
    must(whisper(stranger("Orbital"), "Orbital", "hello?"));
    settle();
    clock.advance(10s);
    EXPECT_THAT(settle(), ElementsAre("not to Orbital: Battle.net identity could not be resolved"));
    must(whisper(stranger("Orbital"), "Orbital", "hello"));
    EXPECT_THAT(settle(), ElementsAre("to Orbital: hello"));
}

TEST_F(Sc2Whispers, ReachAFormerFriendInTheSameChannel)
{
    settle_in();
    auto& kestrel = the("Kestrel");
    auto const person = listed("Kestrel");
    kestrel.relation = realm::Relation::Stranger;
    tell(FriendsPage{{{FriendUpdateOperation::Remove, {{FriendIdentity::Account{kestrel.account_id}}}}}});
    stage()->set_presence(kestrel, PresenceKind::Away); // From now on, the service hides the account.
    settle();
    must(whisper(person, "Kestrel", "why?"));
    EXPECT_THAT(settle(), testing::Contains("to Kestrel: why?"));
    EXPECT_EQ(requests<request::Whisper>().back().presence_id, kestrel.id);
}

TEST_F(Sc2Whispers, UnencodableNameFailsOnlyItsWhisper)
{
    settle_in();
    must(whisper({WhisperTarget::ToonName{{.name = std::string(200, 'n')}}}, "Long", "hi"));
    EXPECT_THAT(settle(), ElementsAre(StartsWith("not to Long: ")));
}

TEST_F(Sc2Whispers, ReachMembersWhoseNameArrivedInAStatusChange)
{
    settle_in();
    std::pair<char const*, WhisperTarget> const cases[] = {{"Orbital", stranger("Orbital")},
                                                           {"Halcyon", listed("Halcyon")}};
    for (auto const& [name, person] : cases) {
        SCOPED_TRACE(name);
        tell(ChatMembership{0,
                            false,
                            {{.kind = MembershipChangeKind::Status,
                              .member_handle = the(name).id,
                              .toon_name = the(name).toon_name()}}});
        settle();
        auto const member = last<RosterUpdate>().members.back();
        ASSERT_EQ(member.person, person);
        must(whisper(*member.person, name, "hello"));
        settle();
        EXPECT_EQ(requests<request::Whisper>().back().presence_id, the(name).id);
    }
}

TEST_F(Sc2Whispers, FriendsWithTheSameNameAndUnknownCharactersStaySeparate)
{
    swallow<request::ToonsOfFriend>();
    stage()->add({.name = "Aardvark", .presence = PresenceKind::Offline, .relation = realm::Relation::AccountFriend});
    auto& twin =
        stage()->add({.name = "aardvark", .portrait_reward = 905359, .relation = realm::Relation::CharacterFriend});
    settle_in();
    auto const& friends = last<FriendsSnapshot>().friends;
    EXPECT_EQ(friends.size(), 9);
    EXPECT_EQ(friends.at(0).target, WhisperTarget{WhisperTarget::AccountId{the("Aardvark").account_id}});
    EXPECT_EQ(friends.at(1), (FriendSnapshotEntry{.name = "aardvark",
                                                  .portrait = PortraitRef{5, 8},
                                                  .presence = PresenceKind::Available,
                                                  .target = {WhisperTarget::Toon{twin.toon()}}}));

    stage()->whisper(twin, mira(), "it's me");
    settle();
    EXPECT_EQ(last<Whisper>().correspondent->target, listed("aardvark"));
}

} // namespace
} // namespace sc2::chat

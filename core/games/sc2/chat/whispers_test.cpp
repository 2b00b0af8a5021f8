#include "core/games/sc2/chat/testing/chat_fixture.h"
#include "core/games/sc2/native/records/error_codes.h"

#include <gmock/gmock.h>

namespace sc2::chat {
namespace {

namespace request = realm::request;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

using Sc2Whispers = ChatFixture;

TEST_F(Sc2Whispers, EveryFormOfTargetLeadsToThePresenceId)
{
    settle_in();
    // The last four are in no channel of Mira's or offline, so they have to be looked up.
    std::pair<char const*, WhisperTarget> const cases[] = {
        {"Brick", {WhisperTarget::MemberId{the("Brick").id}}},
        {"Juniper", {WhisperTarget::AccountId{the("Juniper").account_id}}},
        {"Tinker", {WhisperTarget::Name{"TINKER"}}},
        {"Parsec", {WhisperTarget::Toon{the("Parsec").toon()}}},
        {"Orbital", {WhisperTarget::ToonName{the("Orbital").toon_name()}}},
        {"Halcyon", {WhisperTarget::Name{"halcyon"}}},
        {"OldGuard", {WhisperTarget::Name{"OldGuard"}}},
    };
    for (auto const& [name, target] : cases) {
        SCOPED_TRACE(name);
        must(session->whisper(target, name, "  hello\n"));
        auto texts = settle();
        std::erase(texts, "7 friends");
        Texts expected{fmt::format("to {}: hello", name)};
        if (!the(name).is_online())
            expected.push_back("A whisper was not delivered: " +
                               battlenet_error_text(realm::error_code::target_offline));
        EXPECT_EQ(texts, expected);
        EXPECT_EQ(requests<request::Whisper>().back().presence_id, the(name).id);
    }
}

TEST_F(Sc2Whispers, AnOwnWhisperShowsOnceWhateverTheSpellingOfItsPeer)
{
    settle_in();
    auto& brick = the("Brick");
    must(session->whisper({WhisperTarget::MemberId{brick.id}}, "bRICK#1234", "hi"));
    EXPECT_THAT(settle(), ElementsAre("to bRICK#1234: hi"));

    stage()->whisper(mira(), brick, "hi");
    EXPECT_THAT(settle(), ElementsAre("to Brick: hi")) << "sent from the game, so it is news";

    auto& jane = stage()->add({.name = "Zeal", .relation = realm::Relation::AccountFriend, .battle_tag = "Jane#12"});
    settle();
    must(session->whisper({WhisperTarget::MemberId{jane.id}}, "Jane#12", "hi"));
    EXPECT_THAT(settle(), ElementsAre("to Jane#12: hi")) << "though the copy names her character";
    EXPECT_TRUE(session->undelivered().whispers.empty());
}

TEST_F(Sc2Whispers, AStrangerWhoWhisperedCanBeAnsweredByName)
{
    settle_in();
    // Brick is in Mira's channel, Orbital is not, and neither is a friend.
    for (auto const* name : {"Brick", "Orbital"}) {
        stage()->whisper(the(name), mira(), "hello");
        settle();
        must(session->whisper({WhisperTarget::Name{name}}, name, "hello yourself"));
        ASSERT_THAT(settle(), testing::Contains(fmt::format("to {}: hello yourself", name)));
        EXPECT_EQ(requests<request::Whisper>().back().presence_id, the(name).id);
    }

    must(session->whisper({WhisperTarget::Name{"Brick#1"}}, "Brick#1", "for another Brick"));
    EXPECT_THAT(settle(), IsEmpty());
}

TEST_F(Sc2Whispers, ANameMeansAChannelMemberOnlyIfItLeavesNoDoubt)
{
    auto& general = stage()->channel(ConversationKey::general());
    auto& other_larvae = stage()->add({.name = "larvae"});
    stage()->enter(other_larvae, general);
    settle_in();

    must(session->whisper({WhisperTarget::Name{"Brick"}}, "Brick", "as I was saying"));
    must(session->whisper({WhisperTarget::Name{"Larvae"}}, "Larvae", "which of you?"));
    ASSERT_THAT(settle(), ElementsAre("to Brick: as I was saying"));
    EXPECT_EQ(requests<request::Whisper>().back().presence_id, the("Brick").id);

    stage()->whisper(other_larvae, mira(), "me");
    settle();
    must(session->whisper({WhisperTarget::Name{"Larvae"}}, "Larvae", "you, then"));
    settle();
    EXPECT_EQ(requests<request::Whisper>().back().presence_id, other_larvae.id);
}

TEST_F(Sc2Whispers, WaitingWhispersShareALookUpAndKeepTheirOrder)
{
    settle_in();
    auto nobody = the("Orbital").toon_name();
    nobody.name = "Nobody#1";
    for (auto const* peer : {"first", "second"}) {
        must(session->whisper({WhisperTarget::ToonName{the("Orbital").toon_name()}}, "Orbital", peer));
        must(session->whisper({WhisperTarget::ToonName{nobody}}, peer, "hello?"));
    }
    auto const error = battlenet_error_text(realm::error_code::not_exists);
    EXPECT_THAT(settle(), ElementsAre("not to first: " + error, "not to second: " + error, "to Orbital: first",
                                      "to Orbital: second"));
    EXPECT_EQ(requests<request::ResolveName>().size(), 2);
    EXPECT_EQ(requests<request::WatchPresence>().size(), 1);

    must(session->whisper({WhisperTarget::ToonName{nobody}}, "third", "hello?"));
    EXPECT_THAT(settle(), ElementsAre("not to third: " + error));
}

TEST_F(Sc2Whispers, AWhisperWaitsTenSecondsForItsAddressee)
{
    settle_in();
    must(session->whisper({WhisperTarget::Name{"Late"}}, "Late", "welcome"));
    must(session->whisper({WhisperTarget::Name{"Never"}}, "Never", "hello?"));
    clock.advance(9999ms);
    EXPECT_THAT(settle(), IsEmpty());

    stage()->add({.name = "Late", .relation = realm::Relation::AccountFriend});
    EXPECT_THAT(settle(), testing::Contains("to Late: welcome"));
    clock.advance(1ms);
    EXPECT_THAT(settle(), ElementsAre("not to Never: Battle.net identity could not be resolved"));
}

TEST_F(Sc2Whispers, ANameThatCannotBeAskedForFailsOnlyItsWhisper)
{
    settle_in();
    must(session->whisper({WhisperTarget::ToonName{{.name = std::string(200, 'n')}}}, "Long", "hi"));
    EXPECT_THAT(settle(), ElementsAre(StartsWith("not to Long: ")));
}

TEST_F(Sc2Whispers, OfTwoFriendsWithOneNameThePresentOneIsListed)
{
    stage()->add({.name = "Aardvark", .presence = PresenceKind::Offline, .relation = realm::Relation::AccountFriend});
    auto& twin =
        stage()->add({.name = "aardvark", .portrait_reward = 905359, .relation = realm::Relation::CharacterFriend});
    settle_in();
    auto const& friends = last<FriendsSnapshot>().friends;
    EXPECT_EQ(friends.size(), 8);
    EXPECT_EQ(friends.at(0), (FriendSnapshotEntry{.name = "Aardvark",
                                                  .portrait = PortraitRef{5, 8},
                                                  .presence = PresenceKind::Available,
                                                  .target = {WhisperTarget::MemberId{twin.id}}}));
}

} // namespace
} // namespace sc2::chat

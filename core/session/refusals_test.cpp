#include "core/games/scr/protocol.h"
#include "core/games/wc3/game.h"
#include "core/session/testing/realm_test_bed.h"

#include <gmock/gmock.h>

namespace session {
namespace {

using Command = SessionCommand;
using Words = std::vector<std::string>;
using testing::ElementsAre;
using testing::MatchesRegex;

/// For each game, a realm that receives the user's lines and never replies.
struct UserWords : testing::TestWithParam<ProductKind>, RealmTestBed {
    void SetUp() override
    {
        ASSERT_THAT(client.connect({}, 1), testing::EndsWith("Done"));
        slot = client.last_joined_slot.value_or(0);

        realm->world().intercept([cue = taken.sender](realm::Visitor&, realm::ChatRequest const& request) {
            bool const is_silent = std::holds_alternative<realm::request::Say>(request) && cue.send(true);
            return is_silent ? realm::ChatWorld::Handling::Swallowed : realm::ChatWorld::Handling::AsUsual;
        });
        auto const swallow = [cue = taken.sender](realm::ClassicLink&, classic::ClassicFrame const& request) {
            auto const asked = request.header.method;
            return (asked == scr::method::send_message || asked == wc3::method::send_message) && cue.send(true);
        };
        realm->scr_world().intercept(swallow);
        realm->wc3_world().intercept(swallow);
    }

    void say(std::string text) { client.say(std::move(text), slot); }

    /// Returns the lines that are refused before the first `Stage` event with this epoch.
    Words refused_until_offline(Epoch epoch)
    {
        for (Words refused;;) {
            auto const event = client.next_event();
            if (auto const* const line = event.get_if<ClientEvent::LineRefused>())
                refused.push_back(fmt::format("{}: {} to {}", event.epoch, line->text, line->audience.name));
            if (auto const* const whisper = event.get_if<ClientEvent::WhisperRefused>())
                refused.push_back(fmt::format("{}: {} to {}", event.epoch, whisper->text, whisper->peer));
            if (event.get_if<ClientEvent::Stage>() && event.epoch == epoch)
                return refused;
        }
    }

    Channel<bool> taken = Channel<bool>::unbounded();
    TestClient client{
        {.home = folder / "home", .profile_file = realm->profile_file(), .clock = clock, .product = GetParam()}};
    std::uint8_t slot = 0;
};

INSTANTIATE_TEST_SUITE_P(InEachGame, UserWords, testing::ValuesIn(all_products),
                         [](auto const& product) { return std::string(program_code(product.param)); });

TEST_P(UserWords, ComeBackInOrderAfterALostConnection)
{
    for (auto const* const line : {"one", "two", "three"})
        say(line);
    client.send(Command::Whisper{"Nobody", "four", {WhisperTarget::Name{"Nobody"}}});
    ASSERT_TRUE(taken.receiver.receive_within(120s));
    realm->cut_connections();
    EXPECT_THAT(client.follow_connection(), MatchesRegex(R"(\(.+\) Offline)"));

    say("five");
    client.send(Command::SignOut{2});
    auto const here = client.audiences[slot].name;
    EXPECT_THAT(refused_until_offline(2), ElementsAre("1: one to " + here, "1: two to " + here, "1: three to " + here,
                                                      "1: four to Nobody", "1: five to " + here));
}

TEST_P(UserWords, ReachOnlyTheAudienceThatTheUserSaw)
{
    auto const seen = client.audiences[slot];
    client.send(Command::Leave{slot, seen});
    client.send(Command::Join{sc2::ConversationKey::Private{"Den"}});
    client.send(Command::ScrJoin{"Den"});
    client.send(Command::Wc3Join{"The Tavern"});
    while (client.audiences[slot] == seen)
        client.next_event();
    if (GetParam() == ProductKind::StarCraft2) // Lines are refused until all members are listed.
        client.await<sc2::chat::ChannelRoster>([](auto const& roster) { return roster.roster_complete; });

    client.send(Command::SendChat{"for the old ones", slot, seen});
    client.send(Command::Leave{slot, seen});
    EXPECT_EQ(client.await<ClientEvent::StatusLine>().text, fmt::format("You are no longer in {}.", seen.name));
    auto const refused = client.await<ClientEvent::LineRefused>();
    EXPECT_EQ(refused.text, "for the old ones");
    EXPECT_EQ(refused.audience, seen);

    EXPECT_FALSE(taken.receiver.try_receive());
    say("for the new ones");
    EXPECT_TRUE(taken.receiver.receive_within(120s));
    realm->cut_connections(); // The thread would otherwise wait for the reply.
}

TEST_P(UserWords, AreRefusedOnlyWithTheOldEpochAfterASignOut)
{
    say("one");
    ASSERT_TRUE(taken.receiver.receive_within(120s));
    say("two");
    client.sign_out(2);
    EXPECT_THAT(refused_until_offline(2), testing::Each(testing::StartsWith("1: ")));
    client.send(Command::SignOut{3});
    EXPECT_THAT(refused_until_offline(3), testing::IsEmpty());
}

} // namespace
} // namespace session

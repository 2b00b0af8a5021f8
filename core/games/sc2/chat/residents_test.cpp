#include "core/games/sc2/chat/testing/chat_fixture.h"

#include <gmock/gmock.h>

namespace sc2::chat {
namespace {

using testing::Contains;
using testing::EndsWith;
using testing::StartsWith;

/// The simulated chat members, as a client sees them. They act by the test clock.
class RealmResidents : public ChatFixture {
protected:
    RealmResidents()
    {
        world.intercept([this](realm::Visitor& visitor, realm::ChatRequest const& request) {
            life_.notice(visitor, request);
            return Handling::AsUsual;
        });
        settle_in();
    }

    ~RealmResidents() override { world.intercept({}); }

    Texts live_for(std::chrono::seconds span)
    {
        auto texts = settle();
        for (; span > 0s; --span) {
            clock.advance(1s);
            act();
            std::ranges::move(settle(), std::back_inserter(texts));
        }
        return texts;
    }

private:
    void act()
    {
        auto const held = stage();
        life_.act();
    }

    realm::Life life_{*stage(), clock};
};

TEST_F(RealmResidents, GreetAnswerAndInvite)
{
    EXPECT_THAT(live_for(2s), Contains(testing::HasSubstr("Mira")));

    must(session->send_chat(0, "gg, marrow"));
    EXPECT_THAT(live_for(2s), Contains("0: <HIVE> Marrow: gg wp"));
    must(whisper({WhisperTarget::Name{"Kestrel"}}, "Kestrel", "thanks"));
    EXPECT_THAT(live_for(2s), Contains("from Kestrel: any time"));
    must(whisper({WhisperTarget::Name{"Kestrel"}}, "Kestrel", "party?"));
    EXPECT_THAT(live_for(2s), Contains("invited to party 1 by <NITE> Kestrel"));
    must(session->join(ConversationKey::Private{"Den"}));
    EXPECT_THAT(live_for(2s), Contains(AllOf(StartsWith("2: "), EndsWith(" comes"))));
}

TEST_F(RealmResidents, KeepAChannelActiveAndFilled)
{
    auto const texts = live_for(20min);
    EXPECT_THAT(texts, Contains(EndsWith(" comes")));
    EXPECT_THAT(texts, Contains(EndsWith(" goes")));
    EXPECT_THAT(texts, Contains("7 friends"));
    EXPECT_THAT(texts, Contains("invited to club 7002"));
    EXPECT_GT(std::ranges::count_if(events, [](auto& event) { return std::holds_alternative<Message>(event); }), 100);
    EXPECT_GE(session->member_snapshot().at(0).members.size(), 20);
}

class LivelyRealm : public ChatFixture {
protected:
    LivelyRealm() : ChatFixture(realm::Residents::Lively) {}
};

TEST_F(LivelyRealm, MembersAnswerWhispersByThemselves)
{
    must(sign_in());
    must(whisper({WhisperTarget::Name{"Kestrel"}}, "Kestrel", "thanks"));
    Whisper::Correspondent const kestrel{"Kestrel", {WhisperTarget::AccountId{the("Kestrel").account_id}}};
    Sc2ChatEvent const answer = Whisper{"Kestrel", "any time", false, kestrel};
    for (int heard = 0; must(session->pump_inbound()) != answer; ++heard)
        ASSERT_LT(heard, 200);
}

} // namespace
} // namespace sc2::chat

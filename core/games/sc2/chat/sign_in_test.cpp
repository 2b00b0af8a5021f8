/*
 * Runs whole sign-ins against the simulated chat service and compares the reported events in their
 * text form. The special cases come from scripts that run when the service receives a join
 * request, from catalogs published to the depot, and from a test clock that the scripts move.
 * Several tests sign in repeatedly, and a successful sign-in replaces the fixture's session. Where
 * an event may arrive during or after the sign-in, the texts of both phases are joined before they
 * are compared.
 */
#include "core/games/sc2/chat/testing/chat_fixture.h"
#include "core/games/sc2/native/records/error_codes.h"

#include <gmock/gmock.h>

#include <atomic>

namespace sc2::chat {
namespace {

namespace request = realm::request;
using realm::Depot;
using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;

class Sc2SignIn : public ChatFixture {
protected:
    // Without other residents Mira is alone in a channel, hence the "roster of 1" in these tests.
    Sc2SignIn() : ChatFixture(realm::Residents::None) {}
    // The error catalog is shared by the whole process, so it is emptied to keep one test's texts
    // out of the next.
    ~Sc2SignIn() override { ErrorCatalog::replace({}); }

    /// The events of a sign-in that follow the directory.
    Texts joining(ConversationKey first)
    {
        auto const texts = must(sign_in(std::move(first)));
        // Relies on "counts of 6" being among the events, and starts one past it.
        return {std::ranges::find(texts, "counts of 6") + 1, texts.end()};
    }
};

TEST_F(Sc2SignIn, ReportsCatalogFriendsDirectoryAndRosterInOrder)
{
    stage()->add({.name = "Pest", .relation = realm::Relation::Blocked});
    // Mira joins the 70 others, which makes the roster of 71 below.
    stage()->populate(room(general), 70);
    EXPECT_THAT(must(sign_in()), ElementsAre("catalog of 6", "0 friends", "1 blocked", "directory of 6", "counts of 6",
                                             "0: joined public:1028", "0: roster of 71"));
    EXPECT_EQ(last<PublicChannelCatalog>().entries.at(0), (PublicChannelEntry{"General", 1028}));
    EXPECT_EQ(battlenet_error_label(10000), "That channel is full.");
    // The club events aren't part of the sign-in; they follow while the session is pumped.
    EXPECT_THAT(settle(), ElementsAre("own club 7001 is Night Shift", "club 7001 is Night Shift"));
}

TEST_F(Sc2SignIn, FallsBackToGeneralIfTheChannelCannotBeJoined)
{
    // Too long for the join request to be encoded, so the refusal below carries no reason code.
    std::string const long_name(32, 'n');
    // The unlisted 4242 is replaced by General without a refusal, whereas the listed 1033 is
    // really requested and refused with 10000.
    std::pair<ConversationKey, Texts> const cases[] = {
        {ConversationKey::Private{"Den"}, {"0: joined private:Den"}},
        {strategy, {"0: joined public:1030"}},
        {ConversationKey::Public{4242}, {"0: joined public:1028"}},
        {ConversationKey::Public{realm::channel_id::tournament},
         {"refused public:1033 (10000)", "0: joined public:1028"}},
        {ConversationKey::Club{1}, {"refused club:1 (11001)", "0: joined public:1028"}},
        {ConversationKey::Private{long_name}, {"refused private:" + long_name, "0: joined public:1028"}},
    };
    for (auto [first, expected] : cases) {
        expected.push_back("0: roster of 1");
        EXPECT_EQ(joining(first), expected);
    }
}

TEST_F(Sc2SignIn, TheCatalogSaysWhichChannelIsGeneral)
{
    // The request names 1028, but the entry that counts as General is 1030. Its name matches in
    // spite of the different case and the trailing placeholder.
    world.depot().publish(Depot::channel_catalog, R"(<a><e id="1028">Old</e><e id="1030">gENERAL %d</e></a>)");
    EXPECT_THAT(joining(general), Contains("0: joined public:1030"));
}

TEST_F(Sc2SignIn, NeedsTheChannelCatalogButNotTheErrorCatalog)
{
    // The earlier texts must survive the broken catalog, which shows that a failed load replaces
    // nothing.
    ErrorCatalog::replace({{1, "as before"}});
    world.depot().publish(Depot::error_catalog, "<broken");
    must(sign_in());
    EXPECT_EQ(battlenet_error_label(1), "as before");

    // "Generals" isn't accepted as General, so the sign-in fails although the catalog has an
    // entry.
    world.depot().publish(Depot::channel_catalog, R"(<e id="1030">Generals</e>)");
    EXPECT_EQ(error_text(sign_in()), "native protocol error: Battle.net public-channel catalog omits General");
}

TEST_F(Sc2SignIn, SucceedsWithoutAChannelIfGeneralRefuses)
{
    EXPECT_EQ(sign_in(ConversationKey::Party{}).error().detail(), "party channels cannot be restored directly");

    bool refuses = true;
    on<request::Join>([&](auto const& join) {
        if (!refuses)
            return Handling::AsUsual;
        // Claims success under a wrong token and must be ignored. The refusal after it has no
        // token and is matched by its channel.
        tell(ChatJoin{true, 0, 1, 4, 1028, 1, std::nullopt, join.token + 1});
        tell(ChatJoin{.channel_type = 4, .reason = 10000});
        return Handling::Swallowed;
    });
    EXPECT_THAT(joining(strategy), ElementsAre("refused public:1030 (10000)", "refused public:1028 (10000)"));
    stage()->whisper(stage()->add({.name = "Nova"}), mira(), "pardoned");
    EXPECT_THAT(settle(), Contains("from Nova: pardoned"));
    // One join for strategy and one for General. The party attempt above sent none, and nothing is
    // retried after General refused.
    EXPECT_EQ(requests<request::Join>().size(), 2);

    refuses = false;
    must(session->join(strategy));
    EXPECT_THAT(settle(), Contains("0: joined public:1030"));
}

TEST_F(Sc2SignIn, KeepsWhispersAndInvitationsThatArriveDuringSignIn)
{
    auto& nova = stage()->add({.name = "Nova"});
    // The script runs before the service answers the join, so all three arrive while the sign-in
    // is still waiting for its seat.
    on<request::Join>([&](auto const&) {
        stage()->whisper(nova, mira(), "there you are");
        stage()->invite_to_club(mira(), realm::club_id::war_council);
        stage()->invite_to_party(nova, mira());
        return Handling::AsUsual;
    });
    auto texts = must(sign_in());
    std::ranges::move(settle(), std::back_inserter(texts));
    // The party invitation takes index 0, so General gets index 1.
    EXPECT_THAT(texts, IsSupersetOf({"from Nova: there you are", "invited to club 7002", "invited to party 0 by Nova",
                                     "1: joined public:1028"}));
    must(answer_invitation(0, true));
    must(session->answer_club_invitation(7002, true));
    EXPECT_THAT(settle(), IsSupersetOf({"255: joined party", "own club 7002 is War Council"}));
}

TEST_F(Sc2SignIn, TimesOutAfterAMinuteExcludingDownloads)
{
    // Every download takes five minutes on the test clock, far beyond the limit, and yet the
    // sign-in succeeds. Returning nothing lets the depot answer as usual.
    before_depot = [&](auto const&) {
        clock.advance(5min);
        return std::nullopt;
    };
    must(sign_in());

    // Atomic because the script reads it on the server's side while the test sets it.
    std::atomic<Duration> time_taken;
    on<request::Join>([&](auto const&) {
        clock.advance(time_taken.load());
        // Wakes a read that started before the clock moved, so that the deadline is checked again.
        tell(CommandResponse{0, 3});
        return Handling::Swallowed;
    });
    // The last record arrives too late, or just in time but nothing follows.
    for (Duration const taken : {60'000ms, 59'999ms}) {
        time_taken = taken;
        EXPECT_EQ(sign_in().error().detail(), "Battle.net did not finish the chat sign-in within 60 seconds");
    }
}

TEST_F(Sc2SignIn, ChannelRosterMayContainAPartyStatus)
{
    // The member has a party status, but the index of the joined channel decides, so the record
    // completes General's roster.
    on<request::Join>([&](auto const& join) {
        tell(ChatJoin{true, 0, 1, 4, 1028, 1, std::nullopt, join.token});
        tell(ChatMembership{
            0, true, {{.member_handle = 1, .presence_id = 9001, .party_status = PartyMemberStatus::Online}}});
        return Handling::Swallowed;
    });
    EXPECT_THAT(must(sign_in()), IsSupersetOf({"0: joined public:1028", "0: roster of 1"}));
}

} // namespace
} // namespace sc2::chat

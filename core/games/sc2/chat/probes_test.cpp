#include "core/games/sc2/chat/lobby.h"
#include "core/games/sc2/chat/testing/chat_fixture.h"
#include "core/games/sc2/native/presence_view.h"

#include <gmock/gmock.h>

namespace sc2::chat {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class Sc2Probes : public ChatFixture {
protected:
    /// The commands of all requests to a service that expect nothing but a receipt, except pings.
    std::vector<int> routine_commands(std::uint8_t service)
    {
        std::vector<int> commands;
        for (auto const& request : requests<realm::request::Routine>()) {
            if (request.route.service == service && request.route != request_route::ping)
                commands.push_back(request.route.command);
        }
        return commands;
    }

    std::string diagnostics_of_settling()
    {
        testing::internal::CaptureStderr();
        settle();
        return testing::internal::GetCapturedStderr();
    }
};

TEST_F(Sc2Probes, LobbyFramesGoOutInPairs)
{
    settle_in();
    must(session->send_lobby_probe());
    settle();
    EXPECT_THAT(routine_commands(service::connection), ElementsAre(13, 13));
}

TEST_F(Sc2Probes, TheChatProbeSendsItsCandidatesOneByOne)
{
    switches["OMBRIVANTEL_CHAT_PROBE"] = " 7,x,300,+12,,-1";
    settle_in();
    clock.advance(19s);
    EXPECT_THAT(diagnostics_of_settling(), IsEmpty());

    clock.advance(1s);
    EXPECT_EQ(diagnostics_of_settling(),
              "ombrivantel: probe -> Chat/7 (empty payload, 2 bytes)\n"
              "ombrivantel: probe <- NEW inbound route slot=None command=7 after sending Chat/[7]\n");
    for (int i = 0; i < 2; ++i) {
        clock.advance(4s);
        settle();
    }
    EXPECT_THAT(routine_commands(service::chat), ElementsAre(7, 12));
}

TEST_F(Sc2Probes, ALobbyLinkIsProbedOnceItsServerIsKnown)
{
    switches = {{"OMBRIVANTEL_LOBBY_TRACE", ""}, {"OMBRIVANTEL_LOBBY_PROBE", ""}};
    settle_in();
    stage()->say(the("Brick"), room(general), "lobbyLink(77,Arena)");
    EXPECT_THAT(diagnostics_of_settling(), HasSubstr("lobbyLink 77 -> no server known yet"));

    // Seven unrelated bits, a clear flag, label 5, epoch 1400000000, advert 9.
    tell(PresenceFields{{{.handle = presence_field::game_info, .fixed_size = 13}}});
    tell(PresenceUpdate{.local_presence_id = the("Brick").id,
                        .field_data = hex("00 00000005 d3724e00 00000009"),
                        .handles = {presence_field::game_info},
                        .online = true});
    stage()->say(the("Brick"), room(general), "lobbyLink(77,Arena)");
    EXPECT_THAT(diagnostics_of_settling(), HasSubstr("lobbyLink 77 -> label=5 epoch=1400000000 advert=77\n"));
    EXPECT_THAT(routine_commands(service::s2_master), ElementsAre(40));
}

TEST(LobbyLinks, RequireANumberFollowedByAComma)
{
    std::pair<char const*, std::vector<std::uint32_t>> const cases[] = {
        {"join lobbyLink(123,a) or lobbyLink(+77,b)", {123, 77}},
        {"lobbyLink(lobbyLink(4294967295,", {4294967295}},
        {"lobbyLink(123", {}},
        {"lobbyLink(123) or not, then", {}},
        {"lobbyLink(,) lobbyLink(+,) lobbyLink(-1,) lobbyLink( 1,) lobbyLink(4294967296,)", {}},
    };
    for (auto const& [line, ids] : cases)
        EXPECT_EQ(lobby::parse_link_numbers(line), ids) << line;
}

} // namespace
} // namespace sc2::chat

#include "app/uplink/uplink.h"

#include "app/uplink/testing/watched_service.h"
#include "core/session/testing/test_client.h"
#include "system/files.h"
#include "system/http/client.h"
#include "system/testing/results.h"
#include "system/testing/tools.h"

#include <gmock/gmock.h>

#include <future>

namespace app {
namespace {

using Command = session::SessionCommand;
using testing::HasSubstr;

/// Extends each request's timeout, so that only a cancellation ends a request. Keeps the kind of the last failure.
struct PatientWeb : http::Client {
    Result<http::Response, http::Failure> send(http::Request const& request) const override
    {
        auto patient = request;
        patient.timeout = hang_limit;
        auto answer = http::NetworkClient().send(patient);
        if (!answer)
            failure = answer.error().kind;
        return answer;
    }

    mutable std::optional<Error::Kind> failure;
};

/// Runs the real threads: the uplink's, and a network thread that is signed in to the realm.
struct Uplink : testing::Test, WatchedService {
    session::TestClient::Setup setup_for(ProductKind product)
    {
        return {.home = realm_folder / "home",
                .profile_file = realm->profile_file(),
                .recorders = uplink->recorder_factory(),
                .product = product};
    }

    void start(bool enabled, ProductKind product = ProductKind::StarCraft2)
    {
        realm->front_door().follow({.games = {product}});
        auto of_test = setting();
        of_test.web = web;
        uplink.emplace(std::move(of_test), link, enabled, ClubNames{});
        client.emplace(setup_for(product));
        client->connect();
    }

    /// Sends a line, and returns when the realm has echoed it.
    void say(std::string const& line)
    {
        client->say(line);
        client->await<sc2::chat::Message>([&](auto const& message) { return message.body == line; });
    }

    /// Waits for the text to appear on the public page. A request that has merely arrived may still be cancelled.
    void await_on_page(std::string const& text)
    {
        eventually("\"" + text + "\" on the page", [&] {
            auto const url = link->link_url();
            return url && page(*url).find(text) != std::string::npos;
        });
    }

    void quit()
    {
        client.reset();
        uplink.reset();
    }

    std::string posted_bodies() const
    {
        std::string bodies;
        for (auto const& request : requests())
            bodies += as_text(request.body);
        return bodies;
    }

    std::shared_ptr<PatientWeb> const web = std::make_shared<PatientWeb>();
    std::shared_ptr<LiveLinkShared> const link = std::make_shared<LiveLinkShared>();
    std::optional<LiveLinkHandle> uplink;
    std::optional<session::TestClient> client;
};

TEST_F(Uplink, PublishesNoWhispersAndNothingWhileOff)
{
    start(false);
    say("off: before");
    uplink->set_enabled(true);
    await_request("client_version"); // Switching on is enough to wake the thread.

    client->send(Command::Whisper{"Kestrel", "off: whispered", {WhisperTarget::Name{"Kestrel"}}});
    client->await<sc2::chat::Whisper>();
    say("in the open");
    await_on_page("Mira: in the open");

    uplink->set_enabled(false);
    say("off: after");
    quit();
    EXPECT_THAT(posted_bodies(), Not(testing::AnyOf(HasSubstr("off: "), HasSubstr("session_ended"))));
}

TEST_F(Uplink, PublishesClassicChannelsJoinedBeforeTheLinkWasOn)
{
    for (auto const product : {ProductKind::Remastered, ProductKind::Warcraft3}) {
        auto const line = "typed in " + std::string(program_code(product));
        start(false, product);
        uplink->set_enabled(true);
        client->say(line);
        await_on_page("Mira: " + line);
        quit();
    }
}

TEST_F(Uplink, TheNextAccountGetsItsOwnPageOnlyOnceTheLinkIsOn)
{
    start(true);
    await_request("session_synced");
    auto const first_page = link->link_url().value();
    answer_with(http::Response{503});
    say("the first, unsent");
    await_request("the first, unsent");

    must(uplink->forget_account({}));
    EXPECT_FALSE(files::exists(data_folder() / "live-feed.json"));
    answer_with({});
    client.reset();
    client.emplace(setup_for(ProductKind::StarCraft2));
    client->connect();
    say("the second, in private");

    uplink->set_enabled(true);
    say("the second, for all");
    await_on_page("the second, for all");
    quit();
    EXPECT_THAT(page(first_page), Not(HasSubstr("the second")));
    EXPECT_NE(link->link_url(), first_page);
    EXPECT_THAT(page(link->link_url().value()), Not(testing::AnyOf(HasSubstr("private"), HasSubstr("the first"))));
}

TEST_F(Uplink, QuitSendsTheRemainingEventsOfEndingSessions)
{
    start(true);
    await_request("session_synced");
    say("last words");
    client->send(Command::Shutdown{});
    uplink.reset();
    EXPECT_THAT(posted_bodies(), testing::AllOf(HasSubstr("last words"), HasSubstr("session_ended")));
}

TEST_F(Uplink, AStalledServiceBlocksNeitherChatNorQuit)
{
    stall(true);
    start(true);
    await_request("client_version");
    auto const recorder = uplink->recorder_factory()->sc2_recorder({});
    for (std::size_t line = 0; line < 2 * LiveLinkHandle::channel_capacity; ++line)
        recorder->on_chat_event(sc2::chat::Message{"more"});
    say("still talking");
    quit();
    EXPECT_EQ(web->failure, Error::Kind::Cancelled);
}

TEST_F(Uplink, PublishesAllThreeGamesBeforeAndAfterAReconnect)
{
    realm->front_door().follow({.games = {all_products.begin(), all_products.end()}});
    uplink.emplace(setting(), link, true, ClubNames{});
    PerProduct<std::optional<session::TestClient>> games;
    for (auto const product : all_products)
        games[index_of(product)].emplace(setup_for(product));

    auto const line = [](ProductKind product, std::string_view time, int number) {
        return fmt::format("{} in the {}, line {}.", program_code(product), time, number);
    };
    auto const talk = [&](ProductKind product, std::string_view time) {
        auto& game = *games[index_of(product)];
        EXPECT_THAT(game.connect(), testing::EndsWith("Done"));
        for (int number = 1; number <= 3; ++number)
            game.say(line(product, time, number));
        await_request(line(product, time, 3));
    };
    for (auto const time : {"morning", "evening"}) {
        std::vector<std::future<void>> talks;
        for (auto const product : all_products)
            talks.push_back(std::async(std::launch::async, talk, product, time));
        for (auto& each : talks)
            each.get();
        realm->cut_connections();
        for (auto& game : games)
            EXPECT_THAT(game->follow_connection(), testing::EndsWith("Offline"));
    }
    quit();

    auto const published = posted_bodies();
    for (auto const product : all_products)
        for (auto const time : {"morning", "evening"})
            for (int number = 1; number <= 3; ++number)
                EXPECT_THAT(published, HasSubstr(line(product, time, number)));
}

TEST_F(Uplink, TakesEventsOfThreeGamesConcurrently)
{
    uplink.emplace(setting(), link, true, ClubNames{});
    auto const play = [&](ProductKind product) {
        auto const recorder = uplink->recorder_factory()->recorder_for(product, {});
        recorder->on_scr_channel_snapshot({.name = "Den"});
        recorder->on_wc3_channel_members({.name = "Hall"});
        for (int line = 1; line <= 200; ++line) {
            recorder->on_scr_chat_message({scr::ScrChatKind::Talk, "Wren", "in the den " + std::to_string(line)});
            recorder->on_wc3_activity({wc3::Wc3Activity::ChannelNotice{"in the hall " + std::to_string(line)}});
        }
    };
    {
        std::jthread const remastered(play, ProductKind::Remastered), warcraft(play, ProductKind::Warcraft3);
        auto const recorder = uplink->recorder_factory()->sc2_recorder({});
        recorder->on_chat_event(sc2::chat::ChannelJoined{});
        recorder->on_chat_event(sc2::chat::Message{"in general"});
    }
    for (auto const* line : {"Wren: in the den 200", "in the hall 200", "in general"})
        await_on_page(line);
}

} // namespace
} // namespace app

#include "client/testing/installed_client.h"
#include "system/files.h"
#include "system/net/tcp.h"
#include "system/testing/results.h"
#include "system/testing/tools.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

namespace client {
namespace {

using testing::HasSubstr;

Environment::Variables feed_on(std::uint16_t port)
{
    return {{"OMBRIVANTEL_UPDATE_FEED_URL", fmt::format("http://127.0.0.1:{}/appcast.xml", port)}};
}

TEST(RealClient, UpdatesItselfAndFallsBackWhenTheNewVersionIsGone)
{
    InstalledClient client;
    std::string const newer = "0.1.1000000";
    auto const profile_of = [](Path program) { return program.replace_filename("resources/service-profile.conf"); };
    must(files::append(profile_of(client.client()), as_bytes("first_picture_host = mine.test\n")));
    client.publish(newer, "## New\n\n- Whispers <b> & more");
    client.start();
    EXPECT_EQ(client.owner_of_window().program(), client.client());
    client.await_trace(
        fmt::format(R"("version":"{0}","title":"Ombrivantel {0}","notes":"## New\n\n- Whispers <b> & more")", newer));
    EXPECT_EQ(client.times_traced("deferred Battle.net connection"), 0);

    client.take_update();
    EXPECT_EQ(client.owner_of_window().program(), client.client_of(newer));
    EXPECT_THAT(must(files::read_text(profile_of(client.client_of(newer)))),
                HasSubstr("first_picture_host = mine.test"));
    client.sign_in("Mira");
    EXPECT_THAT(client.trace(), HasSubstr("is the newest available version"));

    client.quit();
    remove_all(client.client_of(newer).parent_path());
    client.start();
    EXPECT_EQ(client.owner_of_window().program(), client.client());
    client.await_connection();
}

TEST(RealClient, ConnectsThoughTheUpdateFeedIsUnreachable)
{
    constexpr std::uint16_t closed_port = 1;
    RunningClient client(feed_on(closed_port));
    client.sign_in("Mira");
    EXPECT_THAT(client.trace(), HasSubstr("network request failed"));
}

TEST(RealClient, ConnectsAndQuitsThoughTheUpdateFeedNeverAnswers)
{
    auto const never_answers = must(net::Listener::open());
    RunningClient client(feed_on(never_answers.port()));
    client.sign_in("Mira");
    EXPECT_THAT(client.trace(), HasSubstr("startup update check timed out"));

    client.window();
    client.display().key("ctrl+q");
    EXPECT_EQ(client.process().wait(hang_limit), 0);
}

} // namespace
} // namespace client

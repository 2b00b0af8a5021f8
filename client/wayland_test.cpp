#include "client/testing/running_client.h"
#include "realm/testing/quiet_realm.h"
#include "system/testing/results.h"

#include <gmock/gmock.h>

namespace client {
namespace {

using toolkit::VirtualDisplay;

TEST(RealClient, ChatsOnWaylandAndRunsTheDockActionOfASecondProcess)
{
    realm::QuietRealm quiet;
    RunningClient client({{"OMBRIVANTEL_SERVICE_PROFILE", quiet.realm->profile_file()}},
                         RunningClient::Protocol::Wayland);
    auto const& display = client.display();
    client.sign_in("Mira");
    client.enter_chat();

    client.say("good evening");
    VirtualDisplay::wait_for("the line", [&] { return quiet.has_heard("good evening"); });
    client.say("/w Kestrel psst");
    VirtualDisplay::wait_for("the whisper",
                             [&] { return quiet.whispers() == std::vector<std::string>{"Kestrel: psst"}; });

    EXPECT_EQ(must(client.launch({"--dock-action", "0"}).wait(VirtualDisplay::patience)), 0);
    display.window("About Ombrivantel");
    display.key("Return");
    VirtualDisplay::wait_for("the box to close", [&] { return !display.shows("About Ombrivantel"); });
    display.key("ctrl+q");
    EXPECT_EQ(must(client.process().wait(VirtualDisplay::patience)), 0);
}

} // namespace
} // namespace client

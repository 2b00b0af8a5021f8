/*
 * Runs the client with the live uplink turned on against a service that records its requests. One
 * chat line proves that the uplink works, then quitting must end the session, and the token taken
 * from the last request must not be found on disk.
 */
#include "app/uplink/testing/watched_service.h"
#include "client/testing/running_client.h"
#include "system/files.h"
#include "system/testing/results.h"

#include <gmock/gmock.h>

namespace client {
namespace {

using toolkit::VirtualDisplay;

TEST(RealClient, EndsTheLiveSessionOnQuitAndStoresNoToken)
{
    app::WatchedService service;
    RunningClient client({{"OMBRIVANTEL_SERVICE_PROFILE", service.realm->profile_file()}});
    auto& display = client.display();
    client.sign_in("Mira");
    // The client is already running, so the restart below is needed for the setting to take
    // effect.
    must(files::replace(client.user_folder() / "preferences.json", as_bytes(R"({"liveUplinkEnabled":true})")));
    client.restart();
    client.await_connection();
    client.enter_chat();
    client.say("for all to read");
    service.await_request("for all to read");

    display.key("ctrl+q");
    // Once the process has ended, it can send nothing more, so the last recorded request really is
    // its final one.
    EXPECT_EQ(must(client.process().wait(VirtualDisplay::patience)), 0);
    auto const last = service.requests().back();
    EXPECT_THAT(as_text(last.body), testing::HasSubstr("session_ended"));

    // Cuts off the first seven characters of the header to search for the bare token, whatever
    // might be stored in front of it.
    auto const token = std::string(http::find_header(last.headers, "Authorization").value().substr(7));
    // Starts one level above the user folder to include its siblings. Entries that can't be read
    // as text, such as folders, count as empty.
    for (auto const& entry : std::filesystem::recursive_directory_iterator(client.user_folder().parent_path()))
        EXPECT_EQ(files::read_text(entry).value_or("").find(token), std::string::npos) << entry;
}

} // namespace
} // namespace client

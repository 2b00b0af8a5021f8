#pragma once

#include "client/testing/installation.h"
#include "client/testing/running_client.h"
#include "system/watched_process.h"

namespace client {

/// A `RunningClient` that is installed, starts by its launcher and takes its updates from the realm.
/// `process()` is the launcher's. Nothing runs until `start()`, so that a release can be there before.
class InstalledClient : public Installation, public RunningClient {
public:
    explicit InstalledClient(Environment::Variables = {});
    ~InstalledClient() override;

    using RunningClient::start;
    void quit() override;

    /// Has the realm offer this build as that version.
    void publish(std::string version, std::string notes);

    /// From an open offer: downloads, relaunches, and waits until the client has ended. The realm stops offering the
    /// release, or the new client, being this same build, would be offered it too.
    void take_update();

    /// Waits for a main window, and answers whose it is.
    WatchedProcess owner_of_window();

private:
    std::uint32_t id_of_window_owner();
};

} // namespace client

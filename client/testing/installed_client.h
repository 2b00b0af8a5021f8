#pragma once

#include "client/testing/installation.h"
#include "client/testing/running_client.h"
#include "system/watched_process.h"

namespace client {

/// A `RunningClient` that is installed, is started by its launcher, and gets its updates from the realm. `process()` is
/// the launcher. The client only starts with `start()`, so that a test can publish a release first.
class InstalledClient : public Installation, public RunningClient {
public:
    explicit InstalledClient(Environment::Variables = {});
    ~InstalledClient() override;

    using RunningClient::start;
    void quit() override;

    /// Makes the realm offer this build as `version`.
    void publish(std::string version, std::string notes);

    /// Installs the update that the client offers, and waits until the client has ended. First stops the realm from
    /// offering the update, because the new client is the same build and would be offered it again.
    void take_update();

    /// Waits for the main window, and returns the process that owns it.
    WatchedProcess owner_of_window();

private:
    std::uint32_t id_of_window_owner();
};

} // namespace client

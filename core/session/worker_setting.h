#pragma once
#include "system/clock.h"
#include "system/environment.h"
#include "system/folders.h"
#include "system/host_identity.h"
#include "system/random.h"

namespace session {

/// The external dependencies of a network thread. The clock, the random source and the host must outlive the thread.
struct WorkerSetting {
    /// Names the user's folder and the service profile, which is read again for each sign-in.
    Environment environment = Environment::of_process();
    Path resources = folders::resources();
    Clock const& clock = real_clock();
    Random& random = secure_random();
    Host const& host = this_host();
};

} // namespace session

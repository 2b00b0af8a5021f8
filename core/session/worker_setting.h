#pragma once
#include "system/clock.h"
#include "system/environment.h"
#include "system/folders.h"
#include "system/host_identity.h"
#include "system/random.h"

namespace session {

/// What a network thread takes from the world. Clock, random source and host must outlive the thread.
struct WorkerSetting {
    /// Leads to the user's folder and to the service profile, which is read anew for each sign-in.
    Environment environment = Environment::of_process();
    Path resources = folders::resources();
    Clock const& clock = real_clock();
    Random& random = secure_random();
    Host const& host = this_host();
};

} // namespace session

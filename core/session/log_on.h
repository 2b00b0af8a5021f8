#pragma once
#include "core/bgs/client.h"
#include "core/bgs/logon_session.h"
#include "core/session/worker.h"
#include "system/service_profile.h"

namespace session {

struct FrontDoorSession {
    bgs::BgsClient client;
    bgs::LogonSession logon;
};

/// Logs on at the front door with the cached credential or on the web page, and caches a new credential for the next
/// time. If the server refuses the cached credential without opening the web page, tries again without a credential. A
/// watchdog limits each attempt.
CoreResult<FrontDoorSession> log_on(Worker&, ConnectRequest const&, ServiceProfile const&);

} // namespace session

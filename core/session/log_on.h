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

/// Logs on at the front door under the watchdog's eye, with the cached credential or else by way of the web, and
/// caches a fresh credential for the next time. One that is refused without a web page gets a second attempt without
/// it.
CoreResult<FrontDoorSession> log_on(Worker&, ConnectRequest const&, ServiceProfile const&);

} // namespace session

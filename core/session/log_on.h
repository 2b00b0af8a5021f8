#pragma once
#include "core/bgs/client.h"
#include "core/bgs/logon_session.h"
#include "core/session/worker.h"
#include "system/service_profile.h"

namespace session {

/// Logs on at the front door under the watchdog's eye, with the cached credential or else by way of the web, and
/// caches a fresh credential for the next time.
CoreResult<bgs::LogonSession> log_on(Worker&, bgs::BgsClient&, ConnectRequest const&, ServiceProfile const&);

} // namespace session

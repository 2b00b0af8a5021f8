#pragma once
#include "core/bgs/attributes.h"
#include "core/bgs/client.h"
#include "core/bgs/logon_session.h"
#include "core/bgs/native_handoff.h"

namespace bgs {

CoreResult<ClientRequest> build_native_client_request(LogonSession const&);

/// Asks where and as whom to go on to the StarCraft II native service.
CoreResult<NativeHandoff> request_native_handoff(BgsClient&, LogonSession const&);

} // namespace bgs

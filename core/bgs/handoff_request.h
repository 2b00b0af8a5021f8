#pragma once
#include "core/bgs/attributes.h"
#include "core/bgs/client.h"
#include "core/bgs/logon_session.h"
#include "core/bgs/native_handoff.h"

namespace bgs {

CoreResult<ClientRequest> build_native_client_request(LogonSession const&);

/// Requests the address of the StarCraft II native service and the credentials for it.
CoreResult<NativeHandoff> request_native_handoff(BgsClient&, LogonSession const&);

} // namespace bgs

#pragma once
#include "core/bgs/header.h"

namespace bgs {

/// The known results of a call. A server may send others.
enum class RpcStatus : std::uint32_t {
    Ok = 0,
    Internal = 1,
    TimedOut = 2,
    Denied = 3,
    InvalidArgs = 7,
    NoAuth = 10,
    InvalidService = 3010,
    InvalidMethod = 3011,
    MalformedRequest = 3013,
    NotImplemented = 3015,
    NoGameServer = 34200,
};

/// Fails unless the response reports success. `operation` is for the error's text.
CoreResult<> rpc_status_check(Header const&, std::string_view operation);

/// Returns "service=Some(1698982289) method=None", for errors about unexpected messages.
std::string describe_callee(Header const&);

} // namespace bgs

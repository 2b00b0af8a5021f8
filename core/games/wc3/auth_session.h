#pragma once
#include "core/bgs/json/checks.h"
#include "core/games/wc3/message.h"
#include "system/random.h"

// The first request on a classic connection, with which the client authenticates.

namespace wc3 {

/// Results of the sign-in that the request needs. The views are borrowed.
struct SessionProof {
    ByteView ticket;
    ByteView session_key;
    ByteView ciid;
    std::uint64_t account_id = 0;
    std::uint32_t connected_region = 0;
    bgs::json::GameAccountRef game_account;
    ByteView host_identity;
    /// Empty if there is none.
    ByteView offline_cookie;
};

Message auth_session_request(SessionProof const&);
/// "RT-" and 16 random bytes, spelled like a UUID.
std::string make_request_tag(Random&);

/// The service shows that it knows the session key by sending statistics encrypted with it.
CoreResult<> check_auth_session_reply(ByteView body, ByteView session_key);

/// Whether the service rejected the session, as it does if a stored credential belongs to another account.
bool is_session_rejection(CoreError const&);

} // namespace wc3

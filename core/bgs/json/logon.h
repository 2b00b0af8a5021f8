#pragma once
#include "core/bgs/json/checks.h"
#include "core/bgs/json/connection.h"
#include "core/bgs/sign_in.h"

namespace bgs::json {

/// The account to which a connection is logged on.
struct Logon {
    std::uint64_t account_id = 0;
    std::optional<std::string> battle_tag;
    /// Of all the account's games. Only in the Aurora dialect may there be none.
    std::vector<GameAccountRef> game_accounts;
    /// Present, and of that size, if the game names a size for it.
    std::optional<SecretBytes> session_key;
    bool employee_only_mode = false;
};

/// Logs on with the offered credential, if any, or else by way of the web. The whole of it has one time-out, which
/// starts again with each report of the logon queue and with the user's answer.
CoreResult<Logon> log_on(JsonRpcConnection&, SignInContext&);

} // namespace bgs::json

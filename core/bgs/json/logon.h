#pragma once
#include "core/bgs/json/checks.h"
#include "core/bgs/json/connection.h"
#include "core/bgs/sign_in.h"

namespace bgs::json {

/// The account to which a connection is logged on.
struct Logon {
    std::uint64_t account_id = 0;
    std::optional<std::string> battle_tag;
    /// Includes the account's other games. May be empty only in the Aurora dialect.
    std::vector<GameAccountRef> game_accounts;
    /// Present if the game defines a `session_key_size`, and of that size.
    std::optional<SecretBytes> session_key;
    bool employee_only_mode = false;
};

/// Logs on with the offered credential, if any, or else on the web page. One timeout covers the whole logon. It
/// restarts with each report of the logon queue, and once the user has signed in on the page.
CoreResult<Logon> log_on(JsonRpcConnection&, SignInContext&);

} // namespace bgs::json

#pragma once
#include "core/bgs/account.h"
#include "core/session/commands.h"
#include "system/service_profile.h"

namespace session {

struct Worker;

/// Fails if a game's sign-in led to another account than the one that the client is signed in to. Then it also deletes
/// the credential and the web view's cookies, which would lead each further attempt to that account.
CoreResult<> check_authoritative_account(Worker&, ConnectRequest const&, std::uint64_t account_id,
                                         std::optional<std::string> const& battle_tag);

/// Stores the credential for the next sign-in. If that fails, the next sign-in uses the web page.
void keep_credential(Worker&, SecretBytes const&);

/// Whether to delete the web view's cookies before the sign-in page opens. Once an account is authoritative, the
/// cookies stay, since they lead to that account.
inline bool starts_without_cookies(ConnectRequest const& request)
{
    return request.fresh_sign_in && !request.authoritative_account_id;
}

/// Deletes the web view's cookies and all its other data.
CoreResult<> delete_browsing_data(Environment const&);

/// Returns the program codes of the games in the account's state, and of the games for which the account has a licence
/// that is listed in the profile and has not expired.
std::vector<std::string> owned_games_now(bgs::AccountSummary const&, ServiceProfile const&, WallTime now);

void trace_account_state(bgs::AccountSummary const&);

} // namespace session

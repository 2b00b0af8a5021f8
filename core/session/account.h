#pragma once
#include "core/bgs/account.h"
#include "core/session/commands.h"
#include "system/service_profile.h"

namespace session {

struct Worker;

/// Fails when the client is signed in to one account and a game's sign-in has arrived at another. Then it drops the
/// credential and the web view's cookies, either of which would lead every further attempt there without a question.
CoreResult<> check_authoritative_account(Worker&, ConnectRequest const&, std::uint64_t account_id,
                                         std::optional<std::string> const& battle_tag);

/// For the next sign-in. If that fails, it asks on the web again.
void keep_credential(Worker&, SecretBytes const&);

/// Whether the sign-in page is to forget its user first. Once an account is authoritative, the web view's cookies lead
/// to just the one that is wanted.
inline bool starts_without_cookies(ConnectRequest const& request)
{
    return request.fresh_sign_in && !request.authoritative_account_id;
}

/// Deletes the web view's cookies and all else that it has stored.
CoreResult<> delete_browsing_data(Environment const&);

/// The program codes of the games that the account's state names, and of those for which it has a licence that the
/// profile lists and that has not run out.
std::vector<std::string> owned_games_now(bgs::AccountSummary const&, ServiceProfile const&, WallTime now);

void trace_account_state(bgs::AccountSummary const&);

} // namespace session

#include "core/bgs/account.h"

#include "core/bgs/logon_messages.h"
#include "core/secret.h"

#include <unordered_map>

namespace bgs {
AccountSummary summarize(AccountState const& state)
{
    AccountSummary summary;
    if (state.account_level_info)
        summary.licenses = state.account_level_info->licenses;
    std::unordered_map<std::uint32_t, std::size_t> places;
    auto const add = [&](ProgramSummary program) {
        places.try_emplace(program.program, summary.programs.size());
        summary.programs.push_back(std::move(program));
    };
    for (auto const& game : state.game_level_info)
        if (game.program)
            add({
                .name = game.name,
                .program = *game.program,
                .is_trial = game.is_trial.value_or(false),
                .is_restricted = game.is_restricted.value_or(false),
            });
    for (auto const& list : state.game_accounts)
        for (auto const& handle : list.handle) {
            if (!places.contains(handle.program))
                add({.program = handle.program});
            ++summary.programs[places[handle.program]].game_account_count;
        }
    return summary;
}

CoreResult<AccountSummary> get_account_state(BgsClient& client, LogonSession const& logon)
{
    GetAccountStateRequest const request{
        .entity_id = logon.account_id,
        .selection = AccountFieldSelection{.account_level_info = true, .game_level_info = true, .game_accounts = true},
    };
    auto const body =
        TRY(client.call(method::get_account_state, "AccountService.GetAccountState", proto::encode(request)));
    auto const response = TRY(proto::decode<GetAccountStateResponse>(body));
    if (!response.state)
        return fail(CoreError::BgsWire, "GetAccountState returned no account state");
    return summarize(*response.state);
}

CoreResult<SecretBytes> generate_web_credentials(BgsClient& client, ProductKind product)
{
    auto const body = TRY(client.call(method::generate_web_credentials, "AuthenticationService.GenerateWebCredentials",
                                      proto::encode(GenerateWebCredentialsRequest{program_number(product)})));
    auto const response = TRY(proto::decode<GenerateWebCredentialsResponse>(body));
    if (!response.web_credentials)
        return fail(CoreError::BgsWire, "GenerateWebCredentials returned no credential");
    return make_secret(*response.web_credentials);
}

} // namespace bgs

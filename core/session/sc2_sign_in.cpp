#include "core/session/sc2_sign_in.h"

#include "core/bgs/handoff_request.h"
#include "core/games/sc2/native/logon.h"
#include "core/session/account.h"
#include "core/session/log_on.h"
#include "core/session/sc2_loop.h"
#include "core/trace.h"
#include "system/strings.h"

#include <algorithm>

namespace session {
namespace {

constexpr auto timeout = 30s;
constexpr std::size_t most_conversations = 6;

using Codes = std::vector<std::string>;

/// Absent if the account's state is unavailable, which doesn't end the sign-in.
std::optional<Codes> learn_owned_games(Worker& worker, bgs::BgsClient& front_door, bgs::LogonSession const& logon,
                                       ServiceProfile const& profile)
{
    auto const state = bgs::get_account_state(front_door, logon);
    if (!state) {
        trace::line_fmt("account state unavailable: {}", state.error().to_string());
        return std::nullopt;
    }
    trace_account_state(*state);
    return owned_games_now(*state, profile, worker.setting.clock.wall());
}

/// Requests credentials for the account's other games, so that one web sign-in is enough for all.
void mint_for_other_games(Worker& worker, bgs::BgsClient& front_door, Codes const& owned)
{
    for (auto const product : all_products) {
        auto const code = program_code(product);
        if (product == worker.product || std::ranges::find(owned, code) == owned.end())
            continue;
        if (auto credential = bgs::generate_web_credentials(front_door, product)) {
            trace::line_fmt("[{}] credential minted by authoritative account", code);
            worker.client.report(ClientEvent::CredentialMinted{*std::move(credential), product});
        } else {
            trace::line_fmt("[{}] authoritative credential mint failed: {}", code, credential.error().to_string());
        }
    }
}

void announce_account(Worker& worker, bgs::BgsClient& front_door, bgs::LogonSession const& logon,
                      ServiceProfile const& profile)
{
    auto const owned = learn_owned_games(worker, front_door, logon, profile);
    if (owned)
        mint_for_other_games(worker, front_door, *owned);
    trace::line_fmt("account battletag={}",
                    logon.battle_tag ? "Some(" + strings::quoted(*logon.battle_tag) + ")" : "None");
    worker.client.report(
        ClientEvent::AccountGames{{logon.account_id->low, logon.battle_tag, owned, logon.connected_region}});
}

struct NativeService {
    sc2::NativeClient client;
    std::uint64_t account_id;
};

CoreResult<NativeService> reach_native_service(Worker& worker, ConnectRequest const& request,
                                               ServiceProfile const& profile)
{
    auto const& setting = worker.setting;
    auto const* const protocol = TRY(sc2::NativeProtocol::load_builtin());

    worker.client.report(ConnectionStage::Web);
    auto [front_door, logon] = TRY(log_on(worker, request, profile));
    announce_account(worker, front_door, logon, profile);

    worker.client.report(ConnectionStage::Game);
    auto const handoff = TRY(bgs::request_native_handoff(front_door, logon));

    worker.client.report(ConnectionStage::Native);
    auto const close_front_door = [&door = front_door] { return door.close(); };
    auto reached = TRY(sc2::native::sign_in(*protocol, profile, handoff, close_front_door, timeout, setting.random));
    return NativeService{std::move(reached.client), logon.account_id->low};
}

CoreResult<sc2::chat::ChatSignIn> join_chat(sc2::NativeClient native, std::span<sc2::ConversationKey const> keys,
                                            WorkerSetting const& setting, ServiceProfile const& profile)
{
    sc2::chat::Surroundings const surroundings{setting.clock, setting.random, setting.environment, profile,
                                               setting.resources};
    auto chat = TRY(sc2::chat::join_public_channel(std::move(native), keys.front(), surroundings));
    // An invalid key is reported as a failed join. As an error, it would end this sign-in and every later one.
    for (auto const& key : keys.subspan(1))
        if (auto const asked = chat.session.join(key); !asked && !asked.error().is(CoreError::Native))
            return fail(asked.error());
    return chat;
}

} // namespace

CoreResult<> sign_in_sc2(Worker& worker, ConnectRequest const& request)
{
    auto const profile = TRY(ServiceProfile::load(worker.setting.environment, worker.setting.resources));
    auto [native, account_id] = TRY(reach_native_service(worker, request, profile));
    auto const rejoin = normalise_rejoin(request.rejoin_as(account_id));

    worker.client.report(ConnectionStage::Chat);
    auto chat = TRY(join_chat(std::move(native), rejoin, worker.setting, profile));
    auto const recorder = worker.recorders->sc2_recorder(rejoin);
    return run_sc2_session(worker, std::move(chat), *recorder);
}

std::vector<sc2::ConversationKey> normalise_rejoin(std::vector<sc2::ConversationKey> const& wanted)
{
    std::vector<sc2::ConversationKey> keys;
    for (auto const& key : wanted)
        if (keys.size() < most_conversations && !key.is<sc2::ConversationKey::Party>() &&
            std::ranges::find(keys, key) == keys.end())
            keys.push_back(key);
    if (keys.empty())
        keys.emplace_back(sc2::ConversationKey::Public{sc2::default_public_channel});
    return keys;
}

} // namespace session

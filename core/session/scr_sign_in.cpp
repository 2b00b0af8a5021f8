#include "core/session/scr_sign_in.h"

#include "core/bgs/json/logon.h"
#include "core/bgs/json/process_task.h"
#include "core/games/scr/probe.h"
#include "core/session/account.h"
#include "core/session/scr_loop.h"
#include "core/session/watchdog.h"
#include "core/trace.h"

#include <algorithm>

namespace session {
namespace {

using bgs::json::JsonRpcConnection;

constexpr auto timeout = 30s;
constexpr std::uint32_t first_channel = 9;

/// A logon must offer a credential. This one belongs to no account, and so leads to the web page.
constexpr std::string_view placeholder_credential = "US-00000000000000000000000000000000-0000";

constexpr Watch connect_watch{"scr-connect-watchdog", "",
                              "StarCraft: Remastered chat accepted the connection but never answered."};

struct AuroraHandoff {
    classic::ClassicHandoff edge;
    scr::ScrAccount account;
};

/// The first game account in the connected region, or else the first one.
CoreResult<std::uint64_t> choose_game_account(std::vector<bgs::json::GameAccountRef> accounts,
                                              std::optional<std::uint32_t> region)
{
    std::erase_if(accounts, [](auto const& account) { return account.title_id != scr::game.title_id; });
    if (accounts.empty())
        return fail(CoreError::BgsWire, "logon named no {} game account", scr::game.name);
    auto const near = std::ranges::find(accounts, region, &bgs::json::GameAccountRef::region);
    return near != accounts.end() ? near->id : accounts.front().id;
}

void trace_handoff(classic::ClassicHandoff const& edge)
{
    trace::line_fmt("[S1] Aurora named {}:{} ({} byte ticket)\n[S1]   url:   {}\n[S1]   path:  {}\n[S1]   shape: {}",
                    edge.host, edge.port, edge.ticket.size(), edge.url, classic::without_query(edge.path), edge.shape);
}

/// One sign-in from the front door to the chat. Records what decides whether a second attempt is made.
class Attempt final : bgs::SignInPort {
public:
    Attempt(Worker& worker, ConnectRequest const& request, ServiceProfile const& profile, bool forget_cookies)
        : worker_(worker), setting_(worker.setting), request_(request), profile_(profile),
          forget_cookies_(forget_cookies)
    {}

    CoreResult<scr::ScrClient> run(std::optional<SecretBytes> stored_credential)
    {
        worker_.client.report(ConnectionStage::Web);
        auto aurora = TRY(JsonRpcConnection::open(scr::game, profile_, timeout, setting_.clock, setting_.random));
        trace::line("[S1] Connected to Aurora; logging on…");
        auto const handoff = TRY(aurora_sign_in(aurora, std::move(stored_credential)));
        passed_front_door = true;

        worker_.client.report(ConnectionStage::Game);
        trace_handoff(handoff.edge);
        if (setting_.environment.has("OMBRIVANTEL_SCR_PROBE"))
            trace::line("[S1] " + scr::probe_classic_edge(handoff.edge, profile_, timeout, setting_.random));

        worker_.client.report(ConnectionStage::Native);
        auto chat = TRY(run_scr_client(handoff));
        aurora.close();
        trace::line("[S1] Classic channel is up.");
        worker_.client.report(ConnectionStage::Chat);
        return chat;
    }

    /// The ticket from the web page, which is the game's credential from then on.
    std::optional<SecretBytes> web_credential;
    bool web_sign_in_failed = false;
    bool met_wrong_account = false;
    bool passed_front_door = false;

private:
    CoreResult<AuroraHandoff> aurora_sign_in(JsonRpcConnection& aurora, std::optional<SecretBytes> credential)
    {
        auto account_domain = TRY(profile_.text(service_field::account_domain));
        auto const service_domain = TRY(profile_.text(service_field::service_domain));
        if (!credential)
            credential = SecretBytes::copy_of(as_bytes(placeholder_credential));
        bgs::SignInContext context{*this, std::move(account_domain), std::move(credential)};

        TRY(aurora.connect());
        auto const logon = TRY(bgs::json::log_on(aurora, context));
        auto checked = check_authoritative_account(worker_, request_, logon.account_id, logon.battle_tag);
        met_wrong_account = !checked;
        TRY(std::move(checked));

        auto const game_account = TRY(choose_game_account(logon.game_accounts, aurora.connected_region));
        auto edge = TRY(bgs::json::request_classic_handoff(aurora, logon.account_id, game_account, service_domain));
        return AuroraHandoff{std::move(edge), {logon.account_id, logon.battle_tag, aurora.connected_region}};
    }

    CoreResult<scr::ScrClient> run_scr_client(AuroraHandoff const& handoff) const
    {
        auto channel = TRY(
            classic::ClassicChannel::open(scr::game, handoff.edge, profile_, timeout, setting_.clock, setting_.random));
        Watchdog watchdog(channel.stream().shutdown_handle(), timeout, setting_.clock, connect_watch);
        scr::ScrClient chat(std::move(channel), handoff.account);
        auto const started = watchdog.conclude(chat.start(handoff.edge.ticket));
        if (!started)
            return fail(started.error().is_timeout() ? connect_watch.unanswered_error() : started.error());
        return chat;
    }

    CoreResult<SecretBytes> request_web_sign_in(Url page) override
    {
        auto ticket = worker_.client.request_web_sign_in(std::move(page), forget_cookies_, worker_.product);
        web_sign_in_failed = !ticket;
        if (ticket)
            web_credential = ticket->clone();
        return ticket;
    }

    /// Does nothing, since a successful sign-in replaces the stored credential.
    CoreResult<> delete_credential() override { return {}; }
    /// The front door has no watchdog, since the logon has a timeout of its own.
    void pause_watchdog(bool) override {}

    Worker& worker_;
    WorkerSetting const& setting_;
    ConnectRequest const& request_;
    ServiceProfile const& profile_;
    bool const forget_cookies_;
};

bool speaks_against_the_credential(Attempt const& attempt, CoreError const& error)
{
    return !attempt.passed_front_door && !attempt.web_sign_in_failed &&
           (error.is(CoreError::Authentication) || error.is(CoreError::Server));
}

/// The chat may name another account than the front door did. That account's credential must not be stored.
CoreResult<scr::ScrClient> conclude(Worker& worker, ConnectRequest const& request, Attempt const& attempt,
                                    CoreResult<scr::ScrClient> outcome)
{
    auto chat = TRY(std::move(outcome));
    TRY(check_authoritative_account(worker, request, chat.account.id, chat.account.battle_tag));
    if (attempt.web_credential)
        keep_credential(worker, *attempt.web_credential);
    return chat;
}

CoreResult<scr::ScrClient> reach_chat(Worker& worker, ConnectRequest const& request, ServiceProfile const& profile)
{
    std::optional<SecretBytes> stored;
    if (!request.fresh_sign_in)
        stored = TRY(worker.credentials->load());
    bool const offers_stored = stored.has_value();
    bool const forget_cookies = starts_without_cookies(request);

    Attempt first(worker, request, profile, forget_cookies);
    auto outcome = first.run(std::move(stored));
    if (first.met_wrong_account)
        trace::line("[S1] authorization belongs to another account; clearing the web session");
    else if (!outcome && offers_stored && speaks_against_the_credential(first, outcome.error()))
        trace::line("[S1] cached credential did not work; trying without it");
    else
        return conclude(worker, request, first, std::move(outcome));

    first.web_credential.reset();
    Attempt second(worker, request, profile, forget_cookies || first.met_wrong_account);
    return conclude(worker, request, second, second.run(std::nullopt));
}

/// Joins the default channel, or else the first public channel that admits the user before the timeout.
CoreResult<> enter_first_channel(scr::ScrClient& chat, Clock const& clock)
{
    auto const listed = chat.session.channels;
    auto const deadline = clock.now() + timeout;
    auto entered = chat.join_channel_by_id(first_channel);
    for (auto const& [id, channel] : listed) {
        if (entered || entered.error().is_closed() || entered.error().is_timeout() || clock.now() >= deadline)
            break;
        if (channel.is_public && id != first_channel)
            entered = chat.join_channel_by_id(id);
    }
    return entered;
}

} // namespace

CoreResult<> sign_in_scr(Worker& worker, ConnectRequest const& request)
{
    worker.client.report(ConnectionStage::Web);
    auto const profile = TRY(ServiceProfile::load(worker.setting.environment, worker.setting.resources));
    auto chat = TRY(reach_chat(worker, request, profile));

    auto const account = chat.account;
    trace::line_fmt("[S1] account battletag={}", trace::optional_text(account.battle_tag));
    worker.client.report(ClientEvent::AccountGames{{account.id, account.battle_tag, std::nullopt, account.region}});

    // Don't fail if the join is refused: friends and whispers need no channel.
    TRY(worker.client.settle(SessionCommand::ScrJoin{}, enter_first_channel(chat, worker.setting.clock)));
    if (auto const joined = chat.session.channel.joined_id())
        trace::line_fmt("[S1] joined channel {} ({} known)", *joined, chat.session.channels.size());

    auto const recorder = worker.recorders->recorder_for(worker.product, account.battle_tag);
    auto ended = run_scr_session(worker, std::move(chat), *recorder);
    recorder->end_session();
    return ended;
}

} // namespace session

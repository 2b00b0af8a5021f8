#include "core/session/wc3_sign_in.h"

#include "core/bgs/json/logon.h"
#include "core/bgs/json/process_task.h"
#include "core/games/wc3/account.h"
#include "core/games/wc3/game.h"
#include "core/games/wc3/offline_cookie.h"
#include "core/session/account.h"
#include "core/session/wc3_loop.h"
#include "core/trace.h"

namespace session {
namespace {

constexpr auto timeout = 30s;

/// The front door's results that the classic service needs.
struct Passage {
    bgs::json::Logon logon;
    bgs::json::GameAccountRef game_account;
    SecretBytes ciid;
    std::optional<std::uint32_t> region;
    classic::ClassicHandoff handoff;
};

struct Wc3Session {
    wc3::Wc3ClassicSession chat;
    AccountSummary account;
};

enum class StoredCredential { Offer, Withhold };

class Wc3SignIn final : bgs::SignInPort {
public:
    Wc3SignIn(Worker& worker, ConnectRequest const& request, ServiceProfile const& profile)
        : worker_(worker), setting_(worker.setting), request_(request), profile_(profile),
          cookies_(setting_.environment), forget_web_cookies_(starts_without_cookies(request))
    {}

    CoreResult<Wc3Session> run()
    {
        bool const has_stored = !request_.fresh_sign_in && TRY(worker_.credentials->load()).has_value();
        auto session = attempt(has_stored ? StoredCredential::Offer : StoredCredential::Withhold);
        if (session ||
            !(met_wrong_account_ || credential_refused_ || (has_stored && wc3::is_session_rejection(session.error()))))
            return session;

        trace::line("[W3] cached authorization did not match; trying without it");
        if (met_wrong_account_)
            (void)cookies_.remove();
        forget_web_cookies_ = false;
        return attempt(StoredCredential::Withhold);
    }

private:
    CoreResult<Wc3Session> attempt(StoredCredential stored)
    {
        auto const passage = TRY(pass_front_door(stored));

        worker_.client.report(ConnectionStage::Native);
        auto const host_identity = TRY(derive_host_identity());
        auto const cookie = read_cookie();
        auto started = start_classic_session(passage, host_identity, cookie);
        if (!started && cookie) {
            // The cookie may be the cause, and the ticket is used up. The next attempt has no cookie, so there is no
            // third.
            TRY(cookies_.remove());
            return attempt(StoredCredential::Offer);
        }
        auto chat = TRY(std::move(started));
        keep_cookie_if_possible(chat);

        worker_.client.report(ConnectionStage::Chat);
        // Don't fail if the join is refused: friends, whispers and the clan need no channel.
        TRY(worker_.client.settle(SessionCommand::Wc3Join{}, chat.enter_first_channel()));
        keep_cookie_if_possible(chat);
        return Wc3Session{std::move(chat), {passage.logon.account_id, passage.logon.battle_tag, {}, passage.region}};
    }

    CoreResult<Passage> pass_front_door(StoredCredential stored)
    {
        worker_.client.report(ConnectionStage::Web);
        auto door =
            TRY(bgs::json::JsonRpcConnection::open(wc3::game, profile_, timeout, setting_.clock, setting_.random));
        TRY(door.connect());
        auto logon = TRY(log_on(door, stored));

        worker_.client.report(ConnectionStage::Game);
        auto const domain = TRY(profile_.text(service_field::service_domain));
        auto const game_account = TRY(wc3::select_game_account(logon.game_accounts, door.connected_region));
        auto handoff = TRY(bgs::json::request_classic_handoff(door, logon.account_id, game_account.id, domain));
        auto const credential = TRY(door.generate_auth_token());
        keep_credential(worker_, credential);
        door.close();
        return Passage{std::move(logon), game_account, *std::move(door.ciid), door.connected_region,
                       std::move(handoff)};
    }

    CoreResult<bgs::json::Logon> log_on(bgs::json::JsonRpcConnection& door, StoredCredential stored)
    {
        auto account_domain = TRY(profile_.text(service_field::account_domain));
        bgs::SignInContext context{*this, std::move(account_domain)};
        if (stored == StoredCredential::Offer)
            context.offered_credential = TRY(worker_.credentials->load());
        auto outcome = bgs::json::log_on(door, context);
        credential_refused_ = context.credential_may_be_to_blame();
        auto logon = TRY(std::move(outcome));
        trace::line_fmt("[W3] account battletag={} region={}", trace::optional_text(logon.battle_tag),
                        trace::optional_text(door.connected_region));

        auto const checked = check_authoritative_account(worker_, request_, logon.account_id, logon.battle_tag);
        met_wrong_account_ = !checked;
        if (!checked)
            return fail(checked.error());
        return logon;
    }

    CoreResult<Bytes> derive_host_identity() const
    {
        return setting_.host.derive_host_identity(setting_.environment, setting_.random).map_error([](Error error) {
            return CoreError(CoreError::Authentication, error.within("WC3 client identity").text);
        });
    }

    /// Removes a cookie that can't be read. The service sends another.
    std::optional<SecretBytes> read_cookie() const
    {
        auto cookie = cookies_.read();
        if (!cookie)
            (void)cookies_.remove();
        return std::move(cookie).value_or(std::nullopt);
    }

    /// Ignores a failure: without the cookie, the next sign-in only takes longer.
    void keep_cookie_if_possible(wc3::Wc3ClassicSession& chat) const
    {
        if (auto const kept = keep_cookie(worker_, chat); !kept)
            trace::line("[W3] " + kept.error().to_string());
    }

    CoreResult<wc3::Wc3ClassicSession> start_classic_session(Passage const& passage, ByteView host_identity,
                                                             std::optional<SecretBytes> const& cookie) const
    {
        if (!passage.region)
            return fail(wc3::game.wire_error("BGS Connect returned no region"));
        auto channel = TRY(classic::ClassicChannel::open(wc3::game, passage.handoff, profile_, timeout, setting_.clock,
                                                         setting_.random));
        wc3::SessionProof const proof{
            .ticket = passage.handoff.ticket.view(),
            .session_key = passage.logon.session_key->view(),
            .ciid = passage.ciid.view(),
            .account_id = passage.logon.account_id,
            .connected_region = *passage.region,
            .game_account = passage.game_account,
            .host_identity = host_identity,
            .offline_cookie = cookie ? cookie->view() : ByteView(),
        };
        return wc3::Wc3ClassicSession::start(std::move(channel), proof, timeout, setting_.random);
    }

    CoreResult<> delete_credential() override { return worker_.credentials->remove(); }
    void pause_watchdog(bool) override {}

    CoreResult<SecretBytes> request_web_sign_in(Url page) override
    {
        return worker_.client.request_web_sign_in(std::move(page), forget_web_cookies_, worker_.product);
    }

    Worker& worker_;
    WorkerSetting const& setting_;
    ConnectRequest const& request_;
    ServiceProfile const& profile_;
    wc3::OfflineCookieStore const cookies_;
    bool forget_web_cookies_;
    bool met_wrong_account_ = false;
    bool credential_refused_ = false;
};

} // namespace

CoreResult<> sign_in_wc3(Worker& worker, ConnectRequest const& request)
{
    auto const profile = TRY(ServiceProfile::load(worker.setting.environment, worker.setting.resources));
    auto session = TRY(Wc3SignIn(worker, request, profile).run());
    worker.client.report(ClientEvent::AccountGames{session.account});
    worker.client.report(ClientEvent::Wc3PublicChannels{session.chat.public_channel_names()});
    auto const recorder = worker.recorders->recorder_for(worker.product, session.account.battle_tag);
    return run_wc3_session(worker, std::move(session.chat), *recorder);
}

} // namespace session

#include "core/session/log_on.h"

#include "core/bgs/account.h"
#include "core/bgs/front_door.h"
#include "core/bgs/sign_in.h"
#include "core/session/account.h"
#include "core/session/watchdog.h"
#include "core/trace.h"

namespace session {
namespace {

constexpr auto timeout = 30s;

class WorkerPort final : public bgs::SignInPort {
public:
    WorkerPort(Worker& worker, ConnectRequest const& request, Watchdog& watchdog)
        : worker_(worker), request_(request), watchdog_(watchdog)
    {}

    CoreResult<> delete_credential() override { return worker_.credentials->remove(); }

    CoreResult<SecretBytes> request_web_sign_in(Url page) override
    {
        return worker_.client.request_web_sign_in(std::move(page), starts_without_cookies(request_), worker_.product);
    }

    void pause_watchdog(bool paused) override { watchdog_.set_paused(paused); }

private:
    Worker& worker_;
    ConnectRequest const& request_;
    Watchdog& watchdog_;
};

CoreResult<> check_account(Worker& worker, ConnectRequest const& request, bgs::LogonSession const& logon)
{
    if (!logon.account_id)
        return fail(CoreError::Authentication, "Battle.net authenticated the session without a numeric account id");
    return check_authoritative_account(worker, request, logon.account_id->low, logon.battle_tag);
}

CoreResult<bgs::LogonSession> sign_in_and_renew_credential(Worker& worker, bgs::BgsClient& client,
                                                           ConnectRequest const& request, bgs::SignInContext& context)
{
    auto logon = TRY(bgs::bgs_sign_in(client, context));
    TRY(check_account(worker, request, logon));
    auto const minted = bgs::generate_web_credentials(client, worker.product);
    if (!minted) {
        // A credential that can't be renewed is not offered again.
        if (context.offered_credential && !context.cached_credential_discarded)
            TRY(worker.credentials->remove());
        return fail(minted.error());
    }
    keep_credential(worker, *minted);
    return logon;
}

} // namespace

CoreResult<FrontDoorSession> log_on(Worker& worker, ConnectRequest const& request, ServiceProfile const& profile)
{
    auto const& setting = worker.setting;
    std::optional<SecretBytes> credential;
    if (!request.fresh_sign_in)
        credential = TRY(worker.credentials->load());

    while (true) {
        auto client = TRY(bgs::open_front_door(profile, worker.product, timeout, setting.clock, setting.random));
        auto account_domain = TRY(profile.text(service_field::account_domain));
        Watchdog watchdog(client.stream().shutdown_handle(), timeout, setting.clock);
        WorkerPort port(worker, request, watchdog);
        bgs::SignInContext context{port, std::move(account_domain), std::exchange(credential, std::nullopt)};
        auto logon = watchdog.conclude(sign_in_and_renew_credential(worker, client, request, context));
        if (logon)
            return FrontDoorSession{std::move(client), *std::move(logon)};
        if (!context.credential_may_be_to_blame())
            return fail(std::move(logon).error());
        trace::line("the cached credential was refused; trying without it");
    }
}

} // namespace session

#include "core/session/network_thread.h"

#include "core/capture/capture_store.h"
#include "core/games/wc3/offline_cookie.h"
#include "core/session/credential_cache.h"
#include "core/session/sc2_sign_in.h"
#include "core/session/scr_sign_in.h"
#include "core/session/wc3_sign_in.h"
#include "core/trace.h"
#include "system/overloaded.h"
#include "system/thread.h"

namespace session {
namespace {

using Command = SessionCommand;

/// Signs in and runs the game's session to its end.
CoreResult<> sign_in_product(Worker& worker, ConnectRequest const& request)
{
    constexpr PerProduct<decltype(&sign_in_sc2)> sign_ins{sign_in_sc2, sign_in_scr, sign_in_wc3};
    return sign_ins[index_of(worker.product)](worker, request);
}

void report_if_failed(Worker& worker, CoreResult<> const& result)
{
    if (!result)
        worker.client.report(ClientEvent::Failed{result.error().to_string()});
}

void connect(Worker& worker, ConnectRequest const& request)
{
    inspect::capture_store().serve_account();
    if (auto const ended = sign_in_product(worker, request); !ended) {
        trace::line_fmt("[{}] connection ended: {}", program_code(worker.product), ended.error().debug_text());
        report_if_failed(worker, ended);
        worker.client.report(ConnectionStage::Offline);
    }
    worker.client.refuse_what_was_lost();
}

void install_credential(Worker& worker, SecretBytes const& credential)
{
    trace::line_fmt("[{}] installing credential minted by authoritative account", program_code(worker.product));
    report_if_failed(worker, worker.credentials->store(credential));
}

CoreResult<> remove_cookie(ProductKind product, Environment const& environment)
{
    return product == ProductKind::Warcraft3 ? wc3::OfflineCookieStore(environment).remove() : CoreResult<>();
}

void sign_out(Worker& worker)
{
    report_if_failed(worker, worker.credentials->remove());
    report_if_failed(worker, remove_cookie(worker.product, worker.setting.environment));
    worker.client.report(ConnectionStage::Offline);
}

void network_thread_main(Worker worker)
{
    name_this_thread("sc2-network");
    worker.credentials->cover_this_thread();
    while (true) {
        auto const command = worker.client.wait_for_command();
        if (command.is<Command::Shutdown>())
            return;
        std::visit(Overloaded{
                       [&](Command::Connect const& wish) { connect(worker, wish.request); },
                       [&](Command::InstallCredential const& wish) { install_credential(worker, wish.credential); },
                       [&](Command::SignOut const&) { sign_out(worker); },
                       [&](auto const&) { worker.client.refuse(command); },
                   },
                   command.value);
    }
}

} // namespace

void WorkerHandle::sign_out(Epoch epoch) const
{
    forget_account();
    (void)commands.send(Command::SignOut{epoch});
}

WorkerHandle start_network_thread(ProductKind product, std::unique_ptr<LiveFeedRecorderFactory> recorders,
                                  WorkerSetting setting)
{
    auto cache = std::make_unique<CredentialCache>(bgs::credential_cache_path(product, setting.environment));
    return spawn_network_thread(product, std::move(recorders), std::move(cache), std::move(setting));
}

WorkerHandle spawn_network_thread(ProductKind product, std::unique_ptr<LiveFeedRecorderFactory> recorders,
                                  std::unique_ptr<CredentialStore> credentials, WorkerSetting setting)
{
    auto commands = Channel<SessionCommand>::unbounded();
    auto events = Channel<ClientEvent>::unbounded();
    auto const latch = std::make_shared<SignOutLatch>(std::move(credentials));
    auto forget_account = [product, latch, environment = setting.environment] {
        latch->close();
        (void)remove_cookie(product, environment);
    };
    Worker worker{product, ClientLine(std::move(commands.receiver), std::move(events.sender), latch),
                  std::move(recorders), latch, std::move(setting)};
    try {
        LooseThread thread(std::thread(network_thread_main, std::move(worker)));
        return {std::move(commands.sender), std::move(events.receiver), std::move(thread), std::move(forget_account)};
    } catch (std::system_error const& error) {
        panic(fmt::format("network thread must start: {}", error.what()));
    }
}

void stop_network_thread(WorkerHandle worker)
{
    auto thread = std::move(worker.thread);
    {
        auto const dropped = std::move(worker);
    }
    thread.join();
}

} // namespace session

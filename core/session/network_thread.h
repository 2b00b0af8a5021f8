#pragma once
#include "core/session/commands.h"
#include "core/session/credential_store.h"
#include "core/session/events.h"
#include "core/session/recorder.h"
#include "core/session/worker_setting.h"

#include <functional>
#include <memory>
#include <thread>

namespace session {

/// A thread for which nobody has to wait: dropped, it runs on.
class LooseThread {
public:
    LooseThread() = default;
    explicit LooseThread(std::thread thread) : thread_(std::move(thread)) {}
    LooseThread(LooseThread&&) = default;
    LooseThread& operator=(LooseThread other) noexcept
    {
        thread_.swap(other.thread_);
        return *this;
    }
    ~LooseThread()
    {
        if (thread_.joinable())
            thread_.detach();
    }

    void join()
    {
        if (thread_.joinable())
            thread_.join();
    }

private:
    std::thread thread_;
};

/// The client's side of a network thread, which ends once every sender of commands is gone.
struct WorkerHandle {
    Sender<SessionCommand> commands;
    Receiver<ClientEvent> events;
    LooseThread thread;
    /// Removes what the game has stored of the account, and cuts its sign-in or request.
    std::function<void()> forget_account = [] {};

    /// Takes hold before it returns. The thread answers with `Offline`, and tells what could not be removed.
    void sign_out(Epoch) const;
};

/// Starts a game's network thread on the user's credential cache. It is idle until told to connect.
WorkerHandle start_network_thread(ProductKind, std::unique_ptr<LiveFeedRecorderFactory>, WorkerSetting = {});

WorkerHandle spawn_network_thread(ProductKind, std::unique_ptr<LiveFeedRecorderFactory>,
                                  std::unique_ptr<CredentialStore>, WorkerSetting);

/// Drops both channels and waits for the thread's end. A sign-in under way runs its course first.
void stop_network_thread(WorkerHandle);

} // namespace session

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

/// A thread that is detached when its handle is destroyed.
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
    /// Deletes the game's stored data of the account, and interrupts a running sign-in or request.
    std::function<void()> forget_account = [] {};

    /// Deletes the account's data before it returns. The thread then reports `Offline`, and what could not be deleted.
    void sign_out(Epoch) const;
};

/// Starts a game's network thread with the user's credential cache. The thread is idle until the first `Connect`.
WorkerHandle start_network_thread(ProductKind, std::unique_ptr<LiveFeedRecorderFactory>, WorkerSetting = {});

WorkerHandle spawn_network_thread(ProductKind, std::unique_ptr<LiveFeedRecorderFactory>,
                                  std::unique_ptr<CredentialStore>, WorkerSetting);

/// Closes both channels and waits for the thread to end. A running sign-in is finished first.
void stop_network_thread(WorkerHandle);

} // namespace session

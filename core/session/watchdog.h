#pragma once
#include "core/error.h"
#include "system/clock.h"
#include "system/net/stream.h"

#include <condition_variable>
#include <mutex>
#include <optional>
#include <thread>

namespace session {

/// Cuts the connection of a sign-in that takes too long as a whole, however much the server says meanwhile.
class Watchdog {
public:
    /// Watches from a thread of its own; where none can be had, the sign-in goes unwatched.
    Watchdog(net::ShutdownHandle, Duration limit, Clock const&);
    ~Watchdog() { disarm(); }

    /// Time does not count while it is paused, and the whole limit begins anew afterwards.
    void set_paused(bool);

    /// Ends the watch. An error that came of the cut is replaced by one that says so.
    template <class T>
    CoreResult<T> conclude(CoreResult<T> result)
    {
        disarm();
        if (fired_ && !result)
            return fail(CoreError::Server, "Battle.net accepted the connection but never answered the sign-in.");
        return result;
    }

private:
    void watch();
    void disarm();

    net::ShutdownHandle const connection_;
    Duration const limit_;
    Clock const& clock_;

    std::mutex mutex_;
    std::condition_variable changed_;
    /// Absent while paused.
    std::optional<Instant> deadline_;
    bool active_ = true;
    bool fired_ = false;
    std::thread thread_;
};

} // namespace session

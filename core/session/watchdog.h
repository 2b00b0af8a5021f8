#pragma once
#include "core/error.h"
#include "system/clock.h"
#include "system/net/stream.h"

#include <condition_variable>
#include <mutex>
#include <optional>
#include <thread>

namespace session {

/// The texts of a watchdog.
struct Watch {
    char const* thread_name;
    /// Traced when the watchdog cuts the connection, unless empty.
    std::string_view cut_trace;
    /// The error that the user sees after a cut.
    std::string_view unanswered;

    CoreError unanswered_error() const { return {CoreError::Server, std::string(unanswered)}; }
};

inline constexpr Watch logon_watch{"sc2-logon-watchdog", "sign-in went unanswered; cutting the connection",
                                   "Battle.net accepted the connection but never answered the sign-in."};

/// Cuts the connection if a whole sign-in takes too long, even if messages still arrive.
class Watchdog {
public:
    /// Starts a thread. If that fails, the sign-in has no watchdog.
    Watchdog(net::ShutdownHandle, Duration limit, Clock const&, Watch = logon_watch);
    ~Watchdog() { disarm(); }

    /// Stops the timeout, or restarts it in full.
    void set_paused(bool);

    /// Stops the watchdog. If it has cut the connection, an error is replaced by `unanswered`.
    template <class T>
    CoreResult<T> conclude(CoreResult<T> result)
    {
        disarm();
        if (fired_ && !result)
            return fail(watch_.unanswered_error());
        return result;
    }

private:
    void watch();
    void disarm();

    net::ShutdownHandle const connection_;
    Duration const limit_;
    Clock const& clock_;
    Watch const watch_;

    std::mutex mutex_;
    std::condition_variable changed_;
    /// Absent while paused.
    std::optional<Instant> deadline_;
    bool active_ = true;
    bool fired_ = false;
    std::thread thread_;
};

} // namespace session

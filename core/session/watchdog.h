#pragma once
#include "core/error.h"
#include "system/clock.h"
#include "system/net/stream.h"

#include <condition_variable>
#include <mutex>
#include <optional>
#include <thread>

namespace session {

/// What tells one watch from another.
struct Watch {
    char const* thread_name;
    /// Traced at the cut, unless it is empty.
    std::string_view cut_trace;
    /// What the user reads after a cut.
    std::string_view unanswered;

    CoreError unanswered_error() const { return {CoreError::Server, std::string(unanswered)}; }
};

inline constexpr Watch logon_watch{"sc2-logon-watchdog", "sign-in went unanswered; cutting the connection",
                                   "Battle.net accepted the connection but never answered the sign-in."};

/// Cuts the connection of a sign-in that takes too long as a whole, however much the server says meanwhile.
class Watchdog {
public:
    /// Watches from a thread of its own; where none can be had, the sign-in goes unwatched.
    Watchdog(net::ShutdownHandle, Duration limit, Clock const&, Watch = logon_watch);
    ~Watchdog() { disarm(); }

    /// Time does not count while it is paused, and the whole limit begins anew afterwards.
    void set_paused(bool);

    /// Ends the watch. An error that came of the cut is replaced by one that says so.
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

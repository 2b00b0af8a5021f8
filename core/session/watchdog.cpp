#include "core/session/watchdog.h"

#include "core/trace.h"
#include "system/thread.h"

namespace session {
namespace {

/// Waits are in real time, which an injected clock need not follow.
constexpr Duration longest_wait = 250ms;

} // namespace

Watchdog::Watchdog(net::ShutdownHandle connection, Duration limit, Clock const& clock, Watch watch)
    : connection_(std::move(connection)), limit_(limit), clock_(clock), watch_(watch), deadline_(clock.now() + limit)
{
    try {
        thread_ = std::thread(&Watchdog::watch, this);
    } catch (std::system_error const&) {
        active_ = false;
    }
}

void Watchdog::set_paused(bool paused)
{
    std::scoped_lock const lock(mutex_);
    deadline_ = paused ? std::nullopt : std::optional(clock_.now() + limit_);
    changed_.notify_one();
}

void Watchdog::watch()
{
    name_this_thread(watch_.thread_name);
    for (std::unique_lock lock(mutex_); active_;) {
        if (!deadline_) {
            changed_.wait(lock);
        } else if (auto const time_left = *deadline_ - clock_.now(); time_left > 0s) {
            changed_.wait_for(lock, std::min(time_left, longest_wait));
        } else {
            fired_ = true;
            active_ = false;
            if (!watch_.cut_trace.empty())
                trace::line(watch_.cut_trace);
            connection_.shutdown();
        }
    }
}

void Watchdog::disarm()
{
    {
        std::scoped_lock const lock(mutex_);
        active_ = false;
        changed_.notify_one();
    }
    if (thread_.joinable())
        thread_.join();
}

} // namespace session

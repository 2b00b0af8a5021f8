#pragma once

#include "toolkit/task.h"

#include <map>
#include <mutex>
#include <optional>
#include <vector>

namespace toolkit {

/// Functions waiting to run on the UI thread. The desktop provides the clock and the main loop.
class TaskQueue {
public:
    /// `wake` is called, on any thread, when there is new work. `wake` must not call the queue.
    void set_waker(std::function<void()> wake);

    Task schedule(Instant due, std::optional<Duration> interval, std::function<void()>);
    /// The only member that other threads may call.
    void post(std::function<void()>);

    /// Runs posted functions, then due timers. Functions that they post wait for the next call.
    void run(Instant now);
    /// When `run` next has something to do; `Instant::min()` if something is posted.
    std::optional<Instant> next_due();
    void clear();

private:
    struct Timer {
        std::optional<Duration> interval;
        std::function<void()> work;
    };

    std::vector<std::function<void()>> take_posted();
    void fire(std::weak_ptr<Timer> const&, Instant due, Instant now);

    std::multimap<Instant, std::weak_ptr<Timer>> timers_;

    std::mutex mutex_;
    std::vector<std::function<void()>> posted_;
    std::function<void()> wake_;
};

} // namespace toolkit

/*
 * Keeps posted functions and timers for a main loop that learns from `next_due` when to call
 * `run`. Timers are sorted by due time and held weakly, so a timer whose task is gone never fires.
 * The mutex guards the posted functions and the waker but not the timers, which belong to the
 * loop's thread.
 */
#include "toolkit/internal/desktop/task_queue.h"

#include <utility>

namespace toolkit {

void TaskQueue::set_waker(std::function<void()> wake)
{
    std::lock_guard const lock(mutex_);
    wake_ = std::move(wake);
}

Task TaskQueue::schedule(Instant due, std::optional<Duration> interval, std::function<void()> work)
{
    auto timer = std::make_shared<Timer>(Timer{interval, std::move(work)});
    auto const place = timers_.emplace(due, timer);
    // Only a timer that is due next wakes the loop. Restarting the caret's blinking at each letter doesn't.
    std::lock_guard const lock(mutex_);
    // A timer due at the same instant as an existing one is placed behind it and doesn't wake the
    // loop.
    if (wake_ && place == timers_.begin())
        wake_();
    return Task(std::move(timer));
}

void TaskQueue::post(std::function<void()> work)
{
    std::lock_guard const lock(mutex_);
    posted_.push_back(std::move(work));
    if (wake_)
        wake_();
}

std::vector<std::function<void()>> TaskQueue::take_posted()
{
    std::lock_guard const lock(mutex_);
    return std::exchange(posted_, {});
}

void TaskQueue::run(Instant now)
{
    // The functions run from a list that was moved out under the lock, so they can post again
    // without a deadlock.
    for (auto const& work : take_posted())
        work();

    auto const end = timers_.upper_bound(now);
    // Due timers leave the map before the first one fires, since their work may schedule others
    // and change the map.
    std::vector<std::pair<Instant, std::weak_ptr<Timer>>> const due(timers_.begin(), end);
    timers_.erase(timers_.begin(), end);
    for (auto const& [instant, timer] : due)
        fire(timer, instant, now);
}

void TaskQueue::fire(std::weak_ptr<Timer> const& handle, Instant due, Instant now)
{
    // This pointer keeps the timer alive while its work runs, even if the work drops its own task.
    auto const timer = handle.lock();
    if (!timer)
        return;
    // Runs missed by a late loop are skipped. With an interval of 50, a timer due at 100 but fired
    // at 170 is next due at 220, as 150 has passed.
    if (auto const interval = timer->interval)
        timers_.emplace(due + *interval > now ? due + *interval : now + *interval, handle);
    timer->work();
}

std::optional<Instant> TaskQueue::next_due()
{
    if (std::lock_guard const lock(mutex_); !posted_.empty())
        return Instant::min();
    // Timers of dropped tasks are removed here, so that the loop doesn't wake for them.
    while (!timers_.empty() && timers_.begin()->second.expired())
        timers_.erase(timers_.begin());
    return timers_.empty() ? std::nullopt : std::optional(timers_.begin()->first);
}

void TaskQueue::clear()
{
    take_posted();
    timers_.clear();
}

} // namespace toolkit

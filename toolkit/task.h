#pragma once

#include "system/clock.h"

#include <functional>
#include <memory>

namespace toolkit {

/// Owns a scheduled function. Destroying or overwriting the task cancels the function, even from within the function.
class [[nodiscard]] Task {
public:
    Task() = default;
    explicit Task(std::shared_ptr<void> work) : work_(std::move(work)) {}
    Task(Task&&) = default;
    Task& operator=(Task&&) = default;

    void cancel() { work_.reset(); }

private:
    std::shared_ptr<void> work_;
};

using Subscription = Task;

// Scheduled and posted functions draw no frame by themselves: call `request_frame` when something visible has changed.

Task after(Duration, std::function<void()>);
/// Calls the function at every interval. Missed intervals are skipped.
Task every(Duration, std::function<void()>);
/// Runs the function on the UI thread, soon and in order. Any thread may call this.
void post(std::function<void()>);

} // namespace toolkit

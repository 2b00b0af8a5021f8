#pragma once

#include "system/clock.h"

#include <functional>
#include <memory>

namespace toolkit {

/// Keeps a waiting function alive. Dropping or overwriting it cancels the function, even from within.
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

// None of these draws a frame by itself: call `request_frame` when something visible has changed.

Task after(Duration, std::function<void()>);
/// Calls at every interval; intervals that were missed are not made up for.
Task every(Duration, std::function<void()>);
/// Runs the function on the UI thread, soon and in order. Any thread may call this.
void post(std::function<void()>);

} // namespace toolkit

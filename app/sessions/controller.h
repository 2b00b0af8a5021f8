#pragma once

#include "app/state/client_view.h"
#include "toolkit/task.h"
#include "toolkit/window_handle.h"

#include <atomic>

namespace app {

/// Handles all events from the workers, connects the next game in the queue and handles the deadlines that are due.
/// Returns whether there is anything new to draw.
bool controller_tick(OmbrivantelView&);

/// Runs `controller_tick` when an event arrives or a deadline is due, but at most every 50 ms. Nothing polls, so an
/// idle client sleeps, and the first chat line after a pause is shown at once.
class ControllerPump {
public:
    static constexpr Duration tick_spacing = 50ms;

    /// The view's workers must be running already, and the view must outlive the pump.
    explicit ControllerPump(OmbrivantelView&);

    /// Schedules a tick for the next deadline. Call this when code outside the tick may have set one.
    void watch_deadlines();

    toolkit::WindowHandle window; ///< Redrawn when a tick has changed something.

private:
    /// Worker threads hold a weak pointer to this, since the pump may be gone when their request is handled.
    struct Lifetime {
        ControllerPump& pump;
    };

    /// Returns a function with which a worker thread requests a tick after sending an event.
    std::function<void()> tick_requester() const;
    void tick_at(Instant);
    void tick();

    OmbrivantelView& view_;
    std::shared_ptr<Lifetime> const lifetime_ = std::make_shared<Lifetime>(*this);
    /// Set until the requested tick runs, so that many events cause only one request.
    std::shared_ptr<std::atomic_bool> const tick_requested_ = std::make_shared<std::atomic_bool>();
    Instant rested_at_; ///< The earliest instant for the next tick.
    std::optional<Instant> planned_at_;
    toolkit::Task planned_tick_;
};

} // namespace app

#pragma once

#include "app/state/client_view.h"
#include "toolkit/task.h"
#include "toolkit/window_handle.h"

#include <atomic>

namespace app {

/// Takes in all that the workers have reported, connects the next game in the queue and meets the deadlines.
/// Answers whether there is anything new to draw.
bool controller_tick(OmbrivantelView&);

/// Runs the tick whenever an event arrives or a deadline falls due, but at most every 50 ms. Nothing polls, so an idle
/// client sleeps, and the first line after a pause is shown at once.
class ControllerPump {
public:
    static constexpr Duration tick_spacing = 50ms;

    /// The view's workers have been started, and it outlives the pump.
    explicit ControllerPump(OmbrivantelView&);

    /// To be called when someone else may have set a deadline.
    void watch_deadlines();

    toolkit::WindowHandle window; ///< The one that is drawn anew when a tick has changed something.

private:
    /// How the workers' threads reach the pump. They hold it weakly: it may be gone when a ring arrives.
    struct Bell {
        ControllerPump& pump;
    };

    /// What a thread calls when it has sent something.
    std::function<void()> bell_pull() const;
    void tick_at(Instant);
    void tick();

    OmbrivantelView& view_;
    std::shared_ptr<Bell> const bell_ = std::make_shared<Bell>(*this);
    /// Set from a ring until its tick, so that a flood of events rings once.
    std::shared_ptr<std::atomic_bool> const rung_ = std::make_shared<std::atomic_bool>();
    Instant rested_at_; ///< The earliest instant for the next tick.
    std::optional<Instant> planned_at_;
    toolkit::Task planned_tick_;
};

} // namespace app

/*
 * Moves the view on by one frame. Each call measures the time since the previous one, pushes the
 * progress bar, lets due deadlines act and then asks the dialogs and the settling parts whether
 * they still move. The answers are joined, so one moving part is enough to ask for another frame.
 */
#include "app/sessions/frame_clock.h"

#include "app/sessions/deadlines.h"
#include "app/state/timing.h"

#include <algorithm>
#include <cmath>

namespace app {
namespace {

// The share of the progress bar's remaining distance that is left after 1/60 s.
constexpr float left_when_hurrying = 0.82f;
constexpr float left_when_creeping = 0.978f;
constexpr float steps_a_second = 60;
constexpr float one_pixel_of_the_bar = 1.0f / 456;
// The first frame after a pause must not make the bar jump.
constexpr Duration longest_step = 100ms;

bool advance_progress(ConnectionStatus& status, Duration elapsed)
{
    if (!status.connection_modal_open || status.modal_closing() || status.error)
        return false;

    float const seconds = std::chrono::duration<float>(std::clamp(elapsed, {}, longest_step)).count();
    // The share left is raised to the number of 1/60 s steps, so the speed doesn't depend on the
    // frame rate: 1/30 s leaves 0.82 * 0.82 = 0.67 of the way, as two frames of 1/60 s would.
    auto const approach = [&](float goal, float share_left) {
        float const way = goal - status.progress_shown;
        if (way > one_pixel_of_the_bar)
            status.progress_shown += way * (1 - std::pow(share_left, steps_a_second * seconds));
        return way > one_pixel_of_the_bar;
    };
    // Creeping towards the limit starts once the target is at most a pixel away.
    return approach(status.progress_target, left_when_hurrying) || approach(status.creep_limit, left_when_creeping);
}

bool a_dialog_is_closing(OmbrivantelView const& view)
{
    return view.shell_overlay.closing() || view.update_dialog.closing() ||
           (view.notice_visible() && view.warning_notice->closing()) || view.active_session().status.closing_error;
}

} // namespace

bool advance_frame(OmbrivantelView& view, Instant now)
{
    auto const elapsed = now - std::exchange(view.frame_instant, now);
    auto& session = view.active_session();
    if (view.disconnected_visible() && !session.status.error_shown_at)
        session.status.error_shown_at = now;

    // Stands left of the `&&` so that progress also advances while the modal isn't visible.
    bool moving = advance_progress(session.status, elapsed) && view.connection_modal_visible();
    meet_deadlines(view, now);
    moving |= a_dialog_is_closing(view);
    moving |= view.settings.settle(now);
    moving |= session.social.settle(now);
    view.pictures->begin_frame();
    moving |= view.shell_shown() && view.active_surface().settle(view, now);
    return moving;
}

} // namespace app

#include "app/sessions/frame_clock.h"

#include "app/sessions/deadlines.h"
#include "app/state/timing.h"

#include <algorithm>
#include <cmath>

namespace app {
namespace {

// The share of its way that the progress bar has still to go after a sixtieth of a second.
constexpr float left_when_hurrying = 0.82f;
constexpr float left_when_creeping = 0.978f;
constexpr float steps_a_second = 60;
constexpr float one_pixel_of_the_bar = 1.0f / 456;
// The first frame after a pause must not make the bar jump.
constexpr Duration longest_step = 100ms;

bool advance_progress(ConnectionStatus& status, Duration elapsed)
{
    if (!status.connection_modal_open || status.connection_modal_closing || status.error)
        return false;

    float const seconds = std::chrono::duration<float>(std::clamp(elapsed, {}, longest_step)).count();
    auto const approach = [&](float goal, float share_left) {
        float const way = goal - status.progress_shown;
        if (way > one_pixel_of_the_bar)
            status.progress_shown += way * (1 - std::pow(share_left, steps_a_second * seconds));
        return way > one_pixel_of_the_bar;
    };
    return approach(status.progress_target, left_when_hurrying) || approach(status.creep_limit, left_when_creeping);
}

/// An open digest keeps its record; a collapsed one loses it.
bool advance_digest(std::optional<DigestToggle>& toggle, Instant now)
{
    if (toggle && toggle->collapsing)
        return runs_on(toggle, DigestToggle::length, now);
    return toggle && now - toggle->started < DigestToggle::length;
}

bool advance_sc2(Sc2UiState& ui, Instant now)
{
    ui.tab_animations.prune(now);
    bool moving = ui.closing_tab || ui.tab_strip.running(now) || ui.tab_animations.running(now);
    moving |= runs_on(ui.tab_switched_at, Sc2UiState::tab_switch_time, now);
    moving |= runs_on(ui.tab_transition, TabTransition::length, now);
    moving |= ui.roster_transition && runs_on(ui.roster_transition, ui.roster_transition->rows.duration(), now);
    moving |= runs_on(ui.arrival, Arrival::length, now);
    moving |= advance_digest(ui.digest_toggle, now);
    moving |= runs_on(ui.completion.closing, CompletionState::closing_time, now);
    return moving;
}

bool a_dialog_is_closing(OmbrivantelView const& view)
{
    return view.shell_overlay.closing() || view.update_dialog.closing() ||
           (view.warning_visible() && view.warning_notice->closing());
}

} // namespace

bool advance_frame(OmbrivantelView& view, Instant now)
{
    auto const elapsed = now - std::exchange(view.frame_instant, now);
    auto& session = view.active_session();

    bool moving = advance_progress(session.status, elapsed) && view.connection_modal_visible();
    meet_deadlines(view, now);
    moving |= a_dialog_is_closing(view);
    moving |= view.settings.settle(now);
    moving |= session.social.settle(now);
    view.linked_pictures.begin_frame(session.social.selected_peer.has_value());
    moving |= advance_sc2(view.sc2_ui, now) && view.is_shown(ProductKind::StarCraft2);
    return moving;
}

} // namespace app

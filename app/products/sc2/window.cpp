/*
 * Puts the StarCraft II window together from the view's state: top bar, chat column, roster column
 * and composer bar become the areas of one workspace. Transcript, roster header and roster list
 * are drawn through `crossfaded`, so a change of tabs fades all three. `view.sc2_ui` must exist,
 * as it is dereferenced unchecked.
 */
#include "app/products/sc2/window.h"

#include "app/products/sc2/composer/bar.h"
#include "app/products/sc2/invitation_toasts.h"
#include "app/products/sc2/roster_view.h"
#include "app/products/sc2/top_bar.h"
#include "ui/foundation/easing.h"
#include "ui/products/roster_panel.h"
#include "ui/products/sc2/workspace.h"

namespace app {

using namespace toolkit;

namespace {

/// Draws the selected conversation. After a tab switch, the previous conversation fades into the selected one.
Element crossfaded(OmbrivantelView& view, Fn<Element(OmbrivantelView&, OpenChannel const*, Showing)> draw)
{
    auto const current = draw(view, view.sc2_ui->selected_channel(), Showing::Live);
    auto const& transition = view.sc2_ui->tab_transition;
    // Without a transition, the current drawing is shown alone, with progress at its end value of
    // 1.
    if (!transition)
        return ui::sc2::crossfade_slot(current, {}, 1);
    float const progress = ui::eased_progress(transition->started, view.frame_instant, TabTransition::length);
    // The previous conversation is drawn from the transition's own copy, so it can fade out even
    // if its tab is already closed.
    return ui::sc2::crossfade_slot(current, draw(view, &transition->previous, Showing::Snapshot), progress);
}

Element chat_column(OmbrivantelView& view)
{
    return ui::sc2::chat_panel().child(crossfaded(view, render_transcript)).child(render_invitation_toasts(view));
}

Element roster_column(OmbrivantelView& view)
{
    auto& inputs = view.sc2_ui->inputs;
    ui::RosterPanel const panel{
        .product = ProductKind::StarCraft2,
        .header = crossfaded(view, render_roster_header),
        .list = crossfaded(view, render_sc2_roster),
        .focused = inputs.role() == InputRole::Roster,
    };
    // The same `inputs` object decides whether the panel looks focused and wraps the finished
    // panel as the roster's input.
    return inputs.as_roster(view, panel.render());
}

} // namespace

Element render_sc2_window(OmbrivantelView& view, Window& window)
{
    ui::sc2::ChannelWorkspace const areas{
        .header = render_sc2_top_bar(view, window),
        .background = asset(view.settings.chat_background_path(ProductKind::StarCraft2)),
        .chat = chat_column(view),
        .roster = roster_column(view),
        .footer = render_composer_bar(view),
    };
    return areas.render();
}

} // namespace app

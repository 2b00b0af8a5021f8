/*
 * Composes the StarCraft II window from the view's current state: top bar, chat column, roster
 * column and composer bar go into one workspace, which is either faded in or kept invisible behind
 * a dialog about the connection. The frame around it holds the focus and passes key presses on to
 * the dialogs. Listeners for hover and keys run after these functions have returned and hold plain
 * pointers to the view and the window, so both must outlive the elements.
 */
#include "app/products/sc2/shell.h"

#include "app/products/sc2/actions/roster.h"
#include "app/products/sc2/composer/bar.h"
#include "app/products/sc2/invitation_toasts.h"
#include "app/products/sc2/roster_view.h"
#include "app/products/sc2/top_bar.h"
#include "app/root/reveal.h"
#include "app/shell/keys.h"
#include "ui/foundation/easing.h"
#include "ui/patterns/presets.h"
#include "ui/products/sc2/roster_panel.h"
#include "ui/products/sc2/workspace.h"

namespace app {

using namespace toolkit;

namespace {

constexpr float roster_width = 300;

/// What `draw` makes of the selected conversation; after a switch of tabs, it emerges from that of the one left.
Element crossfaded(OmbrivantelView& view, Fn<Element(OmbrivantelView&, OpenChannel const*, Showing)> draw)
{
    auto const current = draw(view, view.sc2_ui.selected_channel(), Showing::Live);
    auto const& transition = view.sc2_ui.tab_transition;
    // Outside a switch there is nothing to fade from, so the second element is empty and progress
    // is 1, the end of the fade.
    if (!transition)
        return ui::sc2::crossfade_slot(current, {}, 1);
    // Transcript, roster header and roster list each come through here and read the same
    // `frame_instant`, so they are at the same point of the fade within a frame.
    float const progress = ui::eased_progress(transition->started, view.frame_instant, TabTransition::length);
    return ui::sc2::crossfade_slot(current, draw(view, &transition->left, Showing::Snapshot), progress);
}

Element chat_column(OmbrivantelView& view)
{
    return ui::sc2::chat_panel().child(crossfaded(view, render_transcript)).child(render_invitation_toasts(view));
}

/// The header shows what is typed. The input itself is there only to hold the focus and take the keys.
Element hidden_filter_input(OmbrivantelView& view)
{
    return div().absolute().top(4).right(4).size(1, 1).opacity(0).child(view.sc2_ui.roster_filter->render());
}

Element roster_column(OmbrivantelView& view, Window& window)
{
    ui::sc2::RosterPanel const panel{
        .header = crossfaded(view, render_roster_header),
        .list = crossfaded(view, render_sc2_roster),
        .children = {hidden_filter_input(view)},
        .width = roster_width,
        .outlined = view.sc2_ui.input_role == InputRole::Roster,
        .on_hover = [view = &view, window = &window](bool hovered) { on_roster_hover(*view, *window, hovered); },
    };
    return panel.render();
}

Element workspace(OmbrivantelView& view, Window& window)
{
    ui::sc2::ChannelWorkspace const areas{
        .header = render_sc2_top_bar(view, window),
        .background = asset(view.settings.chat_background_path(ProductKind::StarCraft2)),
        .chat = chat_column(view),
        .roster = roster_column(view, window),
        .footer = render_composer_bar(view, window),
    };
    return areas.render();
}

/// A dialog about the connection stands alone in the window.
bool chrome_hidden(OmbrivantelView const& view)
{
    // `warning_notice` is dereferenced without a check of its own. The condition relies on
    // `warning_visible()` being tested first, and on its being true only when there is a notice.
    bool const disconnected = view.warning_visible() && view.warning_notice->kind == WarningNotice::Kind::Disconnected;
    return view.connection_modal_visible() || view.update_dialog.deferred_connection || disconnected;
}

Element chat_chrome(OmbrivantelView& view, Window& window)
{
    // The hidden workspace is still built in full, with opacity 0 and under the same id, so its
    // elements stay in the tree while the dialog is up.
    if (chrome_hidden(view))
        return div().id("chat-chrome").cover().opacity(0).child(workspace(view, window));
    return animated_reveal(view.switches.live_mode, "chat-chrome", "chat-chrome-reveal", workspace(view, window));
}

} // namespace

Element render_sc2_shell(OmbrivantelView& view, Window& window, Element curtain)
{
    // The curtain is added before the chrome, because the chrome has to fade in over it. Overlays
    // that the caller adds come after both.
    return ui::pattern_frame_style()
        .id("ombrivantel")
        .focus(view.focus_handle)
        .on_key([view = &view](Event const& key) { dialogs::handle_key_down(*view, key); })
        .child(curtain)
        .child(view.asset_warmup.render())
        .child(chat_chrome(view, window));
}

} // namespace app

/*
 * Puts a dialog's panel on a cover in the middle of the window and adds what the dialogs share:
 * closing by button or outside press, and usable window buttons above the dimmer. Whether presses
 * pass through the cover is settled once in the style, and the handler of the cover and the kind
 * of title bar both follow from it.
 */
#include "app/shell/dialogs/modal_layer.h"

#include "app/chat/typing.h"
#include "app/shell/games/titlebar.h"
#include "app/shell/window_controls.h"
#include "app/state/overlays.h"

namespace app::dialogs {

using namespace toolkit;
namespace modal = ui::modal;

Element modal_layer(OmbrivantelView& view, Window& window, Dialog const& dialog)
{
    modal::Style const style{.product = view.dialog_product(),
                             .size = dialog.size,
                             .dressing = dialog.dressing,
                             .passage = dialog.closing ? modal::Passage::Closing : modal::Passage::Opening,
                             .reduced_motion = view.switches.reduced_motion,
                             .lets_through = dialog.closing || (dialog.lets_through && view.shell_shown())};
    auto const panel = modal::titled_panel(style, view.modal_textures, dialog.title, dialog.body).id(dialog.panel_id);
    auto const cover = modal::stage(panel, style).id(dialog.cover_id);
    if (dialog.close_id) {
        auto const close = [view = &view](Event const& click) { leave_panel(*view, *click.window); };
        panel.child(modal::close_button(*dialog.close_id, style.product, close));
        // A cover that lets presses through cannot swallow the click, so it closes the dialog as
        // an overlay cover instead.
        if (style.lets_through)
            overlays::closing_cover(cover, view);
        else
            cover.on_click(close);
    }
    // The window buttons are drawn again above the dimmer, exactly over the dimmed ones.
    float const bar_height = view.shell_shown() ? ui::top_bar_height : games_list::titlebar_height;
    return cover.child(style.lets_through ? render_window_controls(window, bar_height).absolute().top(0).right(0)
                                          : bare_title_bar(window, bar_height));
}

Size size_to_fit(Window const& window, Size roomy)
{
    constexpr Size snug{836, 440};
    constexpr float bar = ui::top_bar_height, side_margin = 12;
    // The panel is centered, so the bar's height is kept free at the bottom too. A dialog of 780
    // by 590 in a window of 860 by 540 is too high and becomes 780 by 440.
    auto const room = window.viewport().inset({bar, side_margin, bar, side_margin});
    return roomy.w <= room.w && roomy.h <= room.h ? roomy : Size{std::min(roomy.w, snug.w), snug.h};
}

} // namespace app::dialogs

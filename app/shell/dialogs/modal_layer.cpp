#include "app/shell/dialogs/modal_layer.h"

#include "app/shell/games/titlebar.h"
#include "app/shell/window_controls.h"

namespace app::dialogs {

using namespace toolkit;
namespace modal = ui::modal;

Element modal_layer(OmbrivantelView& view, Window& window, Dialog const& dialog)
{
    modal::Style const style{.product = view.dialog_product(),
                             .size = dialog.size,
                             .dressing = dialog.dressing,
                             .passage = dialog.closing ? modal::Passage::Closing : modal::Passage::Opening,
                             .reduced_motion = view.switches.reduced_motion};
    auto const panel = modal::titled_panel(style, view.modal_textures, dialog.title, dialog.body).id(dialog.panel_id);
    auto const cover = modal::stage(panel, style).id(dialog.cover_id);
    if (dialog.close_id) {
        panel.child(modal::close_button(*dialog.close_id, style.product, dialog.close));
        cover.on_click(dialog.close);
    }
    // The window's buttons lie exactly on those that show through the dimmer. Once the dialog closes, the rest of the
    // bar is the screen's again.
    float const bar_height = view.shell_shown() ? ui::top_bar_height : games_list::titlebar_height;
    return cover.child(dialog.closing ? render_window_controls(window, bar_height).absolute().top(0).right(0)
                                      : bare_title_bar(window, bar_height));
}

Size size_to_fit(Window const& window, Size roomy)
{
    constexpr Size snug{836, 440};
    constexpr float bar = ui::top_bar_height, side_margin = 12;
    auto const room = window.viewport().inset({bar, side_margin, bar, side_margin});
    return roomy.w <= room.w && roomy.h <= room.h ? roomy : Size{std::min(roomy.w, snug.w), snug.h};
}

} // namespace app::dialogs

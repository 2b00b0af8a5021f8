/*
 * Turns presses, clicks and drops on the tab strip into selecting, moving or closing a tab, with
 * the press kept in the strip until the drop decides between a move and a click.
 */
#include "app/products/sc2/actions/tabs.h"

#include "app/products/sc2/actions/conversations.h"

namespace app::tabs {

void on_tab_press(OmbrivantelView& view, std::size_t position, float pointer_x)
{
    auto& ui = view.sc2_ui;
    if (position < ui.channels.size() && !ui.closing_tab && !view.is_covered())
        ui.tab_strip.press = {position, pointer_x};
}

void on_tab_click(OmbrivantelView& view, std::size_t position)
{
    view.sc2_ui.tab_strip.cancel_drag();
    select_tab(view, position);
}

void on_tab_close(OmbrivantelView& view, std::size_t position)
{
    auto& ui = view.sc2_ui;
    if (position >= ui.channels.size() || ui.closing_tab)
        return;
    ui.tab_strip.cancel_drag();
    ui.closing_tab = {ui.channels[position].tab_id, view.now()};
}

void on_tab_drop(OmbrivantelView& view)
{
    auto& strip = view.sc2_ui.tab_strip;
    // Copied before finish_drag, so that the pressed position is still at hand if the drag turns
    // out to be no move.
    auto const press = strip.press;
    if (auto const move = strip.finish_drag())
        move_tab(view, *move);
    else if (press)
        select_tab(view, press->position);
}

} // namespace app::tabs

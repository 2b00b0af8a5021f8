/*
 * Moves the keyboard focus to the search box of the pane under the pointer.
 */
#include "app/protocol_viewer/model/pane_focus.h"

namespace app::protocol_viewer {

void PaneFocus::enter(Pane pane, toolkit::Window& window)
{
    hovered_pane_ = keys_pane_ = pane;
    if (!search(pane).focused())
        search(pane).focus(window);
}

void PaneFocus::follow_pointer(std::optional<Pane> under_it, toolkit::Window& window)
{
    // While the pointer stays in its pane, a focus set elsewhere is left alone.
    if (std::exchange(hovered_pane_, under_it) == under_it)
        return;
    if (under_it)
        enter(*under_it, window);
    else
        window.focus(root);
}

} // namespace app::protocol_viewer

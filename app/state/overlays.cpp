/*
 * Moves the shell's single overlay between open, closing and gone. `close_overlay` only sets the
 * time when the animation ends, while `clear_overlay` removes the overlay, and `open_overlay` does
 * so before it sets the new kind. A press and its click arrive separately: `closing_cover` records
 * which overlay the press closed, and `toggle_overlay` consults that record.
 */
#include "app/state/overlays.h"

#include "app/state/client_view.h"
#include "ui/products/modal/transitions.h"

namespace app::overlays {

void open_overlay(OmbrivantelView& view, ShellOverlay kind)
{
    clear_overlay(view);
    view.shell_overlay.kind = kind;
}

void toggle_overlay(OmbrivantelView& view, ShellOverlay kind)
{
    // If the press closed the settings, a click on the settings button finds `Settings` recorded
    // and does nothing, while a click on the social button opens the social panel.
    auto const pressed_away = view.shell_overlay.pressed_away;
    if (view.shell_overlay.is_open(kind) && pressed_away == ShellOverlay::None)
        close_overlay(view);
    else if (pressed_away != kind)
        open_overlay(view, kind);
}

toolkit::Element closing_cover(toolkit::Element cover, OmbrivantelView& view)
{
    return cover.on_press([view = &view] {
        // An overlay that was already closing isn't recorded, so the click may open it again.
        if (!view->shell_overlay.closing())
            view->shell_overlay.pressed_away = view->shell_overlay.kind;
        close_overlay(*view);
    });
}

void close_overlay(OmbrivantelView& view)
{
    auto& overlay = view.shell_overlay;
    // Without this check, a second call during the animation would move its end further away.
    if (!overlay.is_open())
        return;
    overlay.close_at =
        view.now() + (overlay.kind == ShellOverlay::AccountMenu ? account_menu_time : ui::modal::closing_time);
}

void clear_overlay(OmbrivantelView& view)
{
    // The record of the press has to survive, since the click that needs it may still follow.
    view.shell_overlay = {.pressed_away = view.shell_overlay.pressed_away};
    // No conversation is open any more, so new whispers count as unread again.
    for (auto& session : view.sessions)
        session.social.reset_conversation();
}

void open_settings(OmbrivantelView& view)
{
    if (view.warning_visible() || view.connection_modal_visible() || view.update_dialog.visible)
        return;
    view.settings.show_page(index_of(view.shell_shown() ? view.active_product : view.games.selected));
    open_overlay(view, ShellOverlay::Settings);
}

void show_games_list(OmbrivantelView& view)
{
    if (view.cover() == Cover::Disconnected && !view.disconnected_noticed())
        return;
    clear_overlay(view);
    view.games.return_to_list(view.now());
}

} // namespace app::overlays

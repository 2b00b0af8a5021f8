#include "app/state/overlays.h"

#include "app/state/client_view.h"
#include "ui/products/modal/transitions.h"

namespace app::overlays {

void open_overlay(OmbrivantelView& view, ShellOverlay kind)
{
    clear_overlay(view);
    view.shell_overlay.kind = kind;
}

void toggle_overlay(OmbrivantelView& view, toolkit::Window& window, ShellOverlay kind)
{
    bool const same_menu = kind == ShellOverlay::AccountMenu && view.shell_overlay.kind == kind;
    if (same_menu || view.shell_overlay.is_open(kind))
        close_overlay(view, window);
    else
        open_overlay(view, kind);
}

void close_overlay(OmbrivantelView& view, toolkit::Window& window)
{
    auto& overlay = view.shell_overlay;
    if (!overlay.present() || overlay.closing())
        return;
    overlay.close_at =
        view.now() + (overlay.kind == ShellOverlay::AccountMenu ? account_menu_time : ui::modal::closing_time);

    auto& social = view.active_session().social;
    social.input_active = false;
    if (window.focused() == social.whisper_input->focus_handle())
        window.focus(view.focus_handle);
}

void clear_overlay(OmbrivantelView& view)
{
    view.shell_overlay = {};
    // With the panel gone, no conversation is being read: new whispers count as unread again.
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

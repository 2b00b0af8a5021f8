#include "app/shell/layers.h"

#include "app/shell/account_menu.h"
#include "app/shell/dialogs/connection_modal.h"
#include "app/shell/dialogs/update_dialog.h"
#include "app/shell/dialogs/warning_modal.h"
#include "app/shell/settings/settings_modal.h"
#include "app/social/view.h"
#include "app/state/client_view.h"

namespace app {

using namespace toolkit;

Element render_account_overlays(OmbrivantelView& view, Window& window)
{
    switch (view.shell_overlay.kind) {
    case ShellOverlay::AccountMenu: return render_account_menu(view);
    case ShellOverlay::Social: return render_social_modal(view, window);
    case ShellOverlay::Settings: return render_settings_modal(view, window);
    case ShellOverlay::ClanHall: return view.active_surface().render_clan_hall(view, window);
    default: return {};
    }
}

Element with_dialog_layers(Element screen, OmbrivantelView& view, Window& window)
{
    screen.child(render_account_overlays(view, window));
    if (view.connection_modal_visible())
        screen.child(render_connection_modal(view, window));
    if (view.warning_visible())
        screen.child(render_warning_modal(view, window));
    if (view.update_dialog.visible)
        screen.child(render_update_dialog(view, window));
    return screen;
}

} // namespace app

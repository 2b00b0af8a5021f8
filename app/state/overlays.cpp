#include "app/state/overlays.h"

#include "app/state/client_view.h"
#include "ui/products/modal/transitions.h"

namespace app::overlays {
namespace {

/// Whoever was talking to a person has yet to turn to the channel.
void address_nobody(ProductSession& session)
{
    if (session.talks_to == TalksTo::Channel)
        session.talks_to = TalksTo::Nobody;
}

} // namespace

void open_overlay(OmbrivantelView& view, ShellOverlay kind)
{
    clear_overlay(view);
    view.shell_overlay = {.kind = kind, .above_talk = view.talks_to() == TalksTo::Channel};
    address_nobody(view.active_session());
}

void toggle_overlay(OmbrivantelView& view, ShellOverlay kind)
{
    if (view.shell_overlay.kind != kind || (view.shell_overlay.closing() && !view.shell_overlay.pressed_away))
        return open_overlay(view, kind);
    close_overlay(view);
    // Elsewhere there is nobody to talk to, so that was but a glance.
    if (kind != ShellOverlay::Social && view.shell_overlay.above_talk)
        view.talks_to() = TalksTo::Channel;
}

toolkit::Element closing_cover(toolkit::Element cover, OmbrivantelView& view)
{
    return cover.on_press([view = &view] {
        view->shell_overlay.pressed_away = !view->shell_overlay.closing();
        close_overlay(*view);
    });
}

void close_overlay(OmbrivantelView& view)
{
    auto& overlay = view.shell_overlay;
    if (!overlay.present() || overlay.closing())
        return;
    overlay.close_at =
        view.now() + (overlay.kind == ShellOverlay::AccountMenu ? account_menu_time : ui::modal::closing_time);
    address_nobody(view.active_session());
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
    std::ranges::for_each(view.sessions, address_nobody);
    view.games.return_to_list(view.now());
}

} // namespace app::overlays

/*
 * Sets up and tears down the client's state, and derives from it which dialogs are drawn and which
 * one is on top. The visibility functions build on each other, and `cover` asks them from the
 * topmost dialog down, so a change to one condition can also change where keys and focus go.
 */
#include "app/state/client_view.h"

#include "app/state/timing.h"
#include "app/uplink/uplink.h"
#include "toolkit/task.h"
#include "toolkit/window.h"

namespace app {
namespace {

GamesPicker::Start games_start(LaunchSwitches const& switches)
{
    auto screen = GamesScreenKind::GamesList;
    // The previews of the shell win over the preview of the games when several switches are set.
    if (switches.preview_modal || switches.preview_scr_social)
        screen = GamesScreenKind::ProductShell;
    else if (switches.preview_games)
        screen = GamesScreenKind::DesignBoard;
    return {.screen = screen,
            .live = switches.live_mode,
            .reduced_motion = switches.reduced_motion,
            .auto_enter = switches.preview_enter,
            .owned_codes = switches.preview_owned};
}

} // namespace

// Members are initialized in the order of their declaration. `surroundings` has to come first,
// since `outside` is moved from and the switches, the preferences and `now()` read the member.
OmbrivantelView::OmbrivantelView(Surroundings outside, PerProduct<GameSurface> of_games)
    : surroundings(std::move(outside)), switches(LaunchSwitches::read(surroundings.environment)),
      preferences(surroundings.data_folder), surfaces(of_games),
      live_link(std::make_shared<LiveLinkShared>([] { toolkit::post(toolkit::request_frame); })),
      games(games_start(switches), now()), settings{preferences.load_settings()}, frame_instant(now())
{
    for (auto const product : all_products)
        session(product).product = product;
}

OmbrivantelView::~OmbrivantelView()
{
    web_sign_in.reset();
    for (auto const& each : sessions)
        each.send(SessionCommand::Shutdown{});
    // This is the last chance to store that the link was turned off. The result is dropped, as
    // nothing is left to report a failure to.
    if (settings.live_off_unstored)
        (void)preferences.save_setting(Setting::LiveUplink, false);
}

std::string OmbrivantelView::timestamp() const
{
    return format_chat_timestamp(surroundings.clock.wall());
}

bool OmbrivantelView::connection_modal_visible() const
{
    return switches.live_mode && switches.legacy_connect && shell_shown() &&
           active_session().status.connection_modal_open;
}

bool OmbrivantelView::notice_visible() const
{
    // A notice without a tab shows on any screen, one with a tab only while its game is shown.
    return warning_notice && (!warning_notice->tab || is_shown(warning_notice->tab->product));
}

bool OmbrivantelView::disconnected_visible() const
{
    auto const& status = active_session().status;
    // A closing error keeps the dialog drawn until it has closed. A current error gives way to the
    // connection modal.
    return shell_shown() && (status.closing_error || (status.error && !connection_modal_visible()));
}

bool OmbrivantelView::disconnected_noticed() const
{
    constexpr Duration reaction_time = 300ms; // An earlier key or click wasn't meant for the dialog.
    auto const& shown_at = active_session().status.error_shown_at;
    // A key 200ms after the dialog appeared is ignored, one after 300ms counts. Without a recorded
    // time, the answer is false.
    return shown_at && now() - *shown_at >= reaction_time;
}

Cover OmbrivantelView::cover() const
{
    auto const& status = active_session().status;
    if (update_dialog.visible && !update_dialog.closing())
        return Cover::UpdateDialog;
    // A closing notice still covers the screen while others wait, so keys don't slip through
    // between two notices.
    if (notice_visible() && (!warning_notice->closing() || !waiting_notices.empty()))
        return Cover::Notice;
    if (disconnected_visible() && !status.closing_error)
        return Cover::Disconnected;
    if (connection_modal_visible() && !status.modal_closing())
        return Cover::ConnectionModal;
    return shell_overlay.is_open() ? Cover::Overlay : Cover::None;
}

} // namespace app

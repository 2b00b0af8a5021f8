/*
 * Builds the dialog for either the current notice or the lost connection of the active game.
 * `render_warning_modal` picks the variant on each call, and a visible notice wins. Both variants
 * then put their message and buttons into a body and hand it to `alarm`, which gives them the same
 * size, look and element ids. The button callbacks keep a pointer to the view and act on it at
 * click time, so the view must outlive the element.
 */
#include "app/shell/dialogs/warning_modal.h"

#include "app/sessions/connection.h"
#include "app/sessions/notices.h"
#include "app/shell/dialogs/modal_layer.h"
#include "app/state/overlays.h"
#include "system/strings.h"
#include "toolkit/application.h"
#include "ui/products/release_notes/style.h"

namespace app {

using namespace toolkit;
namespace modal = ui::modal;

namespace {

Element quit_or_reconnect(OmbrivantelView* view, ProductKind product)
{
    return modal::button_row({
        modal::button("disconnect-quit", product, "QUIT", {.rank = ui::ButtonRank::Secondary, .alarm = true},
                      [view] {
                          // Asked at the moment of the click, not when the button is built: a
                          // click that comes before the dialog counts as noticed doesn't quit.
                          if (view->disconnected_noticed())
                              quit();
                      }),
        modal::button("disconnect-reconnect", product, "RECONNECT", {.alarm = true},
                      [view, product] { reconnect(*view, product); }),
    });
}

Element way_to_games_list(OmbrivantelView* view, ProductKind product)
{
    // The accent colour is copied into the hover callback, so the callback needs nothing from the
    // style object later.
    return modal::side_note(product, "Press Escape to go back to the games list")
        .id("disconnect-games-list")
        .cursor(Cursor::Hand)
        .hover([lit = ui::ReleaseNotesStyle::of(product).accent_color](Refinement look) { look.color(lit); })
        .on_click([view] { overlays::show_games_list(*view); });
}

Element alarm(OmbrivantelView& view, Window& window, std::string_view title, Element body, bool closing)
{
    // The title takes its look from `dialog_product()` even for a lost connection, whose body uses
    // `active_product`.
    return dialogs::modal_layer(view, window,
                                {.cover_id = "warning-cover",
                                 .panel_id = "warning-modal",
                                 .size = {620, 310},
                                 .dressing = ui::Dressing::Alarm,
                                 .closing = closing,
                                 .title = modal::alarm_title(view.dialog_product(), title),
                                 .body = body,
                                 .lets_through = true});
}

Element notice_modal(OmbrivantelView& view, Window& window, WarningNotice const& notice)
{
    auto const product = view.dialog_product();
    auto const body = modal::body(product).children({
        modal::scrolling_message("warning-message", product, notice.message),
        modal::button("channel-error-close", product, "CLOSE", {.alarm = true},
                      [view = &view] { close_warning(*view); }),
    });
    return alarm(view, window, strings::ascii_upper(notice.title), body, notice.closing());
}

Element disconnected_modal(OmbrivantelView& view, Window& window)
{
    auto const product = view.active_product;
    auto const& status = view.active_session().status;
    // Once the dialog is closing, its text comes from `closing_error`. Otherwise `status.error` is
    // dereferenced unchecked, so one of the two must be set whenever this runs.
    auto const& closing = status.closing_error;
    auto const body = modal::body(product).children({
        modal::lost_connection_caption(product),
        modal::scrolling_message("warning-message", product, closing ? closing->text : *status.error),
        quit_or_reconnect(&view, product),
        way_to_games_list(&view, product),
    });
    return alarm(view, window, "DISCONNECTED", body, closing.has_value());
}

} // namespace

Element render_warning_modal(OmbrivantelView& view, Window& window)
{
    // The notice only covers the other dialog: when it is gone and the connection is still down,
    // the next call returns the DISCONNECTED dialog again.
    return view.notice_visible() ? notice_modal(view, window, *view.warning_notice) : disconnected_modal(view, window);
}

} // namespace app

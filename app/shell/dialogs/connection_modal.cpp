/*
 * Turns the active session's connection status into a modal with a headline, a message, an
 * optional step with a progress bar, and one button. It keeps no state: the words, the alarm style
 * and the closing fade are derived from the status at each render.
 */
#include "app/shell/dialogs/connection_modal.h"

#include "app/sessions/connection.h"
#include "app/shell/dialogs/modal_layer.h"

namespace app {

using namespace toolkit;
namespace modal = ui::modal;

Element render_connection_modal(OmbrivantelView& view, Window& window)
{
    auto const product = view.active_product;
    auto const& status = view.active_session().status;
    auto const words = connection_text(status);
    auto const dressing = status.error ? ui::Dressing::Alarm : ui::Dressing::Normal;
    auto const variant =
        status.error ? ui::ButtonVariant{.alarm = true} : ui::ButtonVariant{.rank = ui::ButtonRank::Secondary};

    auto const body = modal::body(product).gap(6);
    body.child(modal::headline(product, words.headline, dressing));
    body.child(modal::scrolling_message("connection-message", product, words.sentence));
    // Without a step, the note and the bar are left out together.
    if (words.step) {
        body.child(modal::side_note(product, *words.step));
        body.child(modal::progress_bar(product, status.progress_shown).w(456).margin_bottom(6));
    }
    // Both labels lead to the same `connection_action`, so the label must agree with what that
    // function does for the current status.
    body.child(modal::button("connection-action", product, status.under_way() ? "CANCEL" : "RECONNECT", variant,
                             [view = &view] { connection_action(*view); }));

    // No `close_id` is given, so the layer adds no close button and a press on the cover does not
    // close the modal.
    return dialogs::modal_layer(view, window,
                                {.cover_id = "connection-cover",
                                 .panel_id = "connection-modal",
                                 .size = {540, 250},
                                 .dressing = dressing,
                                 .closing = status.modal_closing(),
                                 .title = modal::title(product, "BATTLE.NET CONNECTION"),
                                 .body = body});
}

} // namespace app

/*
 * Renders the state of the update as a dialog: title, detail, progress bar, release notes and two
 * buttons. The state selects a row of `steps`, which gives the labels and tells whether the engine
 * is waiting, busy or reporting progress. Clicks go to the update actions, which change the state
 * that the next render reads.
 */
#include "app/shell/dialogs/update_dialog.h"

#include "app/sessions/update_check.h"
#include "app/shell/dialogs/modal_layer.h"
#include "ui/products/release_notes/view.h"

namespace app {

using namespace toolkit;
namespace modal = ui::modal;

namespace {

// The progress bar is laid out for all three and merely transparent unless `Measured`, so the
// notes below do not jump when a download starts.
enum class Engine { Waiting, Busy, Measured };

struct Step {
    std::string_view primary, secondary;
    Engine engine = Engine::Waiting; ///< Only `Waiting` enables the primary button; `Measured` shows a progress bar.
};

/// Indexed by `UpdateDialogState`.
constexpr Step steps[] = {
    {"CHECKING", "CLOSE"},
    {"CHECKING", "CANCEL", Engine::Busy},
    {"UPDATE NOW", "LATER"},
    {"DOWNLOADING", "CANCEL", Engine::Measured},
    {"VERIFYING", "CANCEL", Engine::Measured},
    {"RELAUNCH", "LATER"},
    {"INSTALLING", "CLOSE", Engine::Busy},
    {"CHECK AGAIN", "CLOSE"},
    {"TRY AGAIN", "CLOSE"},
};

Element notes_box(ui::ReleaseNotes const& notes, ProductKind product)
{
    auto const sheet = div().pad_x(20).pad_y(16).child(ui::release_notes_view(notes, product));
    // The box takes the height that the other parts leave over. The minimum of 0 lets it become
    // smaller than long notes, which then scroll instead of pushing the buttons out of the panel.
    return modal::box(product).w(pct(100)).flex1().min_h(0).col().child(
        modal::scrolling("update-notes-scroll", product, sheet));
}

Element buttons(OmbrivantelView* view, ProductKind product, Step const& step)
{
    return modal::button_row({
        modal::button("update-secondary", product, step.secondary, {.rank = ui::ButtonRank::Secondary},
                      [view] { update_secondary_action(*view); }),
        modal::button("update-primary", product, step.primary, {.disabled = step.engine != Engine::Waiting},
                      [view] { update_primary_action(*view); }),
    });
}

} // namespace

Element render_update_dialog(OmbrivantelView& view, Window& window)
{
    auto const product = view.dialog_product();
    auto const& status = view.update_dialog.status;
    // The state is used as an index without a check, so a new state needs a row at the same
    // position in `steps`.
    auto const& step = steps[static_cast<std::size_t>(status.state)];

    // Title and version come from the update feed and may have any length.
    auto const body = modal::body(product).children({
        modal::headline(product, status.title).font_size(17).line_height(24).max_w(pct(100)).ellipsis(),
        modal::side_note(product, status.detail).max_w(pct(100)).ellipsis(),
        modal::progress_bar(product, status.progress).opacity(step.engine == Engine::Measured ? 1 : 0),
        notes_box(status.notes, product),
        buttons(&view, product, step),
    });
    // Without a `close_id`, a press beside the panel does not dismiss the update; that takes the
    // left button or Escape.
    return dialogs::modal_layer(view, window,
                                {.cover_id = "update-cover",
                                 .panel_id = "update-modal",
                                 .size = dialogs::size_to_fit(window, {780, 590}),
                                 .closing = view.update_dialog.closing(),
                                 .title = modal::title(product, "SOFTWARE UPDATE"),
                                 .body = body});
}

} // namespace app

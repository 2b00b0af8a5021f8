/*
 * Shows a sample of the shared modal with controls to change it. Keys, the control row and the
 * sample's own buttons all run small edit functions on the `ModalPreview` kept in the view. Such
 * an edit goes through `apply`, which also raises a generation number; the sample's id contains
 * that number, so the animation starts over. The next render reads the changed settings and builds
 * either the normal or the alarm sample.
 */
#include "app/shell/dialogs/modal_preview.h"

#include "app/shell/games/palette.h"
#include "app/shell/window_controls.h"
#include "app/state/client_view.h"
#include "ui/products/modal/contents.h"
#include "ui/products/portrait.h"

namespace app {

using namespace toolkit;
using ui::ButtonRank;
namespace modal = ui::modal;

namespace {

using Edit = void (*)(ModalPreview&);

void open_modal(ModalPreview& preview)
{
    preview.closing = false;
}

void close_modal(ModalPreview& preview)
{
    preview.closing = true;
}

// The product is a template argument so that each game gets a plain function that fits `Edit`,
// which has no room for captured values.
template <ProductKind variant>
void open_as(ModalPreview& preview)
{
    preview.variant = variant;
    open_modal(preview);
}

// Opens the sample too, since a change of style would not be visible on a closed one.
void flip_alarm(ModalPreview& preview)
{
    preview.alarm = !preview.alarm;
    open_modal(preview);
}

// Leaves `closing` alone: the restarted animation then plays in the current direction, with or
// without motion.
void flip_reduced_motion(ModalPreview& preview)
{
    preview.reduced_motion = !preview.reduced_motion;
}

// Keys that share an edit are listed one by one. A key must appear once, because `handle_key` does
// not stop at the first match and would apply both edits.
constexpr std::pair<std::string_view, Edit> key_edits[] = {
    {"enter", open_modal},
    {"space", open_modal},
    {"o", open_modal},
    {"escape", close_modal},
    {"c", close_modal},
    {"1", open_as<ProductKind::StarCraft2>},
    {"2", open_as<ProductKind::Remastered>},
    {"3", open_as<ProductKind::Warcraft3>},
    {"r", flip_reduced_motion},
    {"x", flip_alarm},
};

void apply(Edit edit, ModalPreview& preview)
{
    edit(preview);
    // Counts even if the edit changed nothing, so that Enter on an open sample plays the opening
    // again.
    ++preview.generation;
}

void handle_key(ModalPreview& preview, std::string_view pressed)
{
    // A key that is not in the table leaves the generation as it is and so does not restart the
    // animation.
    for (auto const& [key, edit] : key_edits)
        if (key == pressed)
            apply(edit, preview);
}

Listener applying(Edit edit, ModalPreview& preview)
{
    // Keeps a pointer, so the preview must outlive the listener. It is part of the view, not of
    // the elements that are rebuilt.
    return [edit, preview = &preview] { apply(edit, *preview); };
}

Element normal_sample(modal::Style const& style, ModalPreview& preview, ui::ModalTextureCache& textures)
{
    // The three sample buttons have empty listeners and are there for their looks; the close
    // button is the one that acts.
    auto const product = style.product;
    auto const body = modal::body(product).children({
        ui::framed_portrait(ui::PortraitImage{asset("images/icons/account-placeholder.png")}, 64, 58),
        modal::scrolling_message("modal-preview-text", product,
                                 "Every dialog shares this frame, title and these buttons. Press 1, 2 or 3 to see "
                                 "them in the style of each game."),
        modal::button("modal-preview-primary", product, "PRIMARY", {}, {}),
        modal::button("modal-preview-secondary", product, "SECONDARY", {.rank = ButtonRank::Secondary}, {}),
        modal::button("modal-preview-disabled", product, "DISABLED", {.disabled = true}, {}),
    });
    return modal::titled_panel(style, textures, modal::title(product, "SHARED MODAL"), body)
        .child(modal::close_button("modal-preview-close", product, applying(close_modal, preview)));
}

Element alarm_sample(modal::Style const& style, ModalPreview& preview, ui::ModalTextureCache& textures)
{
    auto const product = style.product;
    auto const body = modal::body(product);
    // The stripes span the body: the panel's width less the margin on both sides, so 560 - 2 *
    // `body_margin` for this sample.
    if (product == ProductKind::StarCraft2)
        body.child(modal::sc2_alarm_stripes(style.size.w - 2 * modal::body_margin, textures));
    body.children({
        modal::lost_connection_caption(product),
        modal::scrolling_message("modal-preview-text", product, "The connection to Battle.net was lost."),
        modal::button_row({
            modal::button("alarm-quit", product, "QUIT", {.rank = ButtonRank::Secondary, .alarm = true},
                          applying(close_modal, preview)),
            modal::button("alarm-reconnect", product, "RECONNECT", {.alarm = true}, applying(open_modal, preview)),
        }),
    });
    return modal::titled_panel(style, textures, modal::alarm_title(product, "CONNECTION LOST"), body);
}

Element sample(ModalPreview& preview, ui::ModalTextureCache& textures)
{
    modal::Style const style{.product = preview.variant,
                             .size = preview.alarm ? Size{560, 300} : Size{380, 560},
                             .dressing = preview.alarm ? ui::Dressing::Alarm : ui::Dressing::Normal,
                             .passage = preview.closing ? modal::Passage::Closing : modal::Passage::Opening,
                             .reduced_motion = preview.reduced_motion};
    auto const panel = preview.alarm ? alarm_sample(style, preview, textures) : normal_sample(style, preview, textures);
    // The generation is part of the id, so a new number makes this a new element whose transition
    // starts from the beginning.
    return div().id({"modal-preview-stage", preview.generation}).child(modal::transition(panel, style));
}

/// Buttons that are highlighted while their setting is on.
Element controls(ModalPreview& preview)
{
    // OPEN and CLOSE read the same flag with opposite meaning, so one of the two is lit at a time.
    auto const control = [preview = &preview](Id id, std::string_view label, bool lit, Edit edit) {
        return modal::button(id, preview->variant, label, {.rank = lit ? ButtonRank::Primary : ButtonRank::Secondary},
                             applying(edit, *preview))
            .w(172);
    };
    return modal::button_row({
        control("modal-preview-open", "OPEN", !preview.closing, open_modal),
        control("modal-preview-do-close", "CLOSE", preview.closing, close_modal),
        control("modal-preview-alarm", "ALARM", preview.alarm, flip_alarm),
        control("modal-preview-reduced", "REDUCED MOTION", preview.reduced_motion, flip_reduced_motion),
    });
}

} // namespace

Element render_modal_preview(OmbrivantelView& view, Window& window)
{
    auto& preview = view.modal_preview;
    // The page takes the focus itself, because the keys are handled here and not by a child. The
    // controls are positioned absolutely so that they do not push the sample out of the center.
    return div()
        .id("modal-preview")
        .row()
        .center()
        .bg(games_list::palette::night)
        .focus(view.focus_handle)
        .on_key([preview = &preview](Event const& event) { handle_key(*preview, event.key); })
        .child(sample(preview, view.modal_textures))
        .child(controls(preview).absolute().left(0).right(0).bottom(24))
        .child(bare_title_bar(window));
}

} // namespace app

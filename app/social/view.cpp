/*
 * Builds the social panel near the lower right corner of the window, above a dimmer. The lists and
 * the conversation are both built for every frame, and one slide value from 0 to 1 moves them
 * sideways while it fades the title out and the conversation header in. The window's height
 * decides the panel's size, and a single style carries that size and the direction of the
 * transition to the frame and the animation.
 */
#include "app/social/view.h"

#include "app/chat/typing.h"
#include "app/state/overlays.h"
#include "ui/foundation/scrollbar.h"
#include "ui/products/bars.h"
#include "ui/products/modal/modal.h"
#include "ui/products/social/palette.h"

namespace app {

using namespace toolkit;
namespace modal = ui::modal;

namespace {

constexpr Size panel_size{400, 440};
/// Fits below the top bar of the smallest window.
constexpr Size snug_size{400, 404};
constexpr float panel_bottom = 88;
constexpr float frame_inset = 18;
constexpr float header_inset = 26;
constexpr float window_margin = 22;

Element lists_pane(OmbrivantelView& view)
{
    auto const& scroll = view.active_session().social.results_scroll;
    auto const list = div().id("social-results-scroll").full().scroll(scroll).child(render_social_lists(view));
    auto const viewport = div().id("social-results-viewport").absolute().top(10).right(24).bottom(20).left(24);
    viewport.child(ui::attach_scrollbar(list, scroll, ui::ScrollbarStyle::for_product(view.active_product)));
    return div().child(viewport);
}

/// The lists and the conversation lie side by side, each as wide as the panel, and slide behind its frame.
Element panes(OmbrivantelView& view, float slid)
{
    // The inset is subtracted because the clipping area starts 18 inside the panel, while a pane
    // is as wide as the whole panel. Unslid, the strip starts at -18, which is the panel's left
    // edge. Fully slid, it starts at -418, which puts the conversation on that edge.
    auto const strip = div().id("social-panes").absolute().top(0).bottom(0).left(-frame_inset - slid * panel_size.w);
    strip.row().font(ui::social::label_face(view.active_product));
    for (auto const pane : {lists_pane(view), render_conversation_pane(view)})
        strip.child(pane.w(panel_size.w).fixed());
    return div().absolute().inset(frame_inset).top(80).clip().child(strip);
}

/// The panel without its content. While the panel is closing, it takes no pointer events.
Element empty_panel(OmbrivantelView& view, modal::Style const& style)
{
    if (style.passage != modal::Passage::Closing)
        return modal::panel(style, view.modal_textures);
    auto const frame = modal::frame(style.product, style.size, view.modal_textures, style.dressing);
    return div().size(style.size.w, style.size.h).child(frame);
}

Element panel(OmbrivantelView& view, modal::Style const& style)
{
    float const slid = view.active_session().social.slide_progress(view.frame_instant);
    auto const title = div().absolute().top(32).left(frame_inset).right(frame_inset).opacity(1 - slid);

    auto const panel = empty_panel(view, style).id("friends-modal");
    panel.child(panes(view, slid)).child(title.child(modal::title(style.product, "SOCIAL")));
    // While the lists are at rest, the header isn't built at all, so its invisible back button
    // can't take clicks. The close glyph is added after the header to stay above it.
    if (slid > 0)
        panel.child(
            render_conversation_header(view).absolute().top(40).left(header_inset).right(header_inset).opacity(slid));
    return panel.child(modal::close_glyph(style.product)
                           .id("friends-close")
                           .top(32)
                           .right(header_inset)
                           .on_click([view = &view](Event const& click) { leave_panel(*view, *click.window); }));
}

} // namespace

Element render_social_modal(OmbrivantelView& view, Window const& window)
{
    // Measures what the tall panel leaves above itself: a window 600 high leaves 600 - 88 - 440 =
    // 72. If that is less than the top bar needs, the panel becomes 36 lower and its bottom edge
    // stays in place.
    bool const has_room = window.viewport().h - panel_bottom - panel_size.h >= ui::top_bar_height;
    modal::Style const style{
        .product = view.active_product,
        .size = has_room ? panel_size : snug_size,
        .passage = view.shell_overlay.closing() ? modal::Passage::Closing : modal::Passage::Opening,
        .reduced_motion = view.switches.reduced_motion,
    };
    return overlays::closing_cover(div().cover(), view)
        .child(modal::dimmer_transition(style.passage))
        .child(modal::transition(panel(view, style), style).absolute().right(window_margin).bottom(panel_bottom));
}

} // namespace app

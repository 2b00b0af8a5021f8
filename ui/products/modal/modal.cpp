/*
 * Builds the modal from the inside out: `panel` puts the game's frame behind the dialog's content,
 * `transition` wraps the panel in its animation, and `stage` centres the result above the dimmer.
 */
#include "ui/products/modal/modal.h"

namespace ui::modal {

using namespace toolkit;

Element panel(Style const& style, ModalTextureCache& textures)
{
    return div()
        .col()
        .size(style.size.w, style.size.h)
        .occlude()
        .child(frame(style.product, style.size, textures, style.dressing));
}

Element transition(Element panel, Style const& style)
{
    // Tested before the product, so that reduced motion wins for any game.
    if (style.reduced_motion)
        return fade_transition(panel, style.passage, style.size);
    if (style.product == ProductKind::Remastered)
        return scr_transition(panel, style.passage, style.size);
    if (style.product == ProductKind::Warcraft3)
        return wc3_transition(panel, style.passage, style.size);
    return sc2_transition(panel, style.passage, style.size, style.dressing);
}

Element stage(Element panel, Style const& style)
{
    auto const cover = div().cover().row().center();
    // Without this, the pointer would reach the page through the area around the panel.
    if (!style.lets_through)
        cover.occlude();
    return cover.child(dimmer_transition(style.passage)).child(transition(panel, style));
}

} // namespace ui::modal

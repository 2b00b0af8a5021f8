#pragma once

#include "ui/products/modal/frames.h"
#include "ui/products/modal/titles.h"
#include "ui/products/modal/transitions.h"

// The modal that all dialogs share:
//
//     modal::Style const style{.product = product, .size = {540, 250}};
//     auto const panel = modal::panel(style, textures).child(modal::title(product, "SETTINGS")).child(body);
//     return modal::stage(panel, style).on_click(dismiss);

namespace ui::modal {

struct Style {
    ProductKind product = ProductKind::StarCraft2;
    toolkit::Size size;
    Dressing dressing = Dressing::Normal;
    Passage passage = Passage::Opening;
    bool reduced_motion = false; ///< a plain fade in place of the game's transition
    bool lets_through = false;   ///< the pointer reaches the elements behind the dimmer
};

/// A column of the modal's size, with the game's frame as its background. It blocks clicks on anything behind it.
toolkit::Element panel(Style const&, ModalTextureCache&);

toolkit::Element transition(toolkit::Element panel, Style const&);

/// Covers its parent with the dimmer, and shows the panel with its transition in the middle.
toolkit::Element stage(toolkit::Element panel, Style const&);

} // namespace ui::modal

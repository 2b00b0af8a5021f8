#pragma once

#include "product/product.h"
#include "ui/foundation/fonts.h"

namespace ui {

/// The typeface of a game's titles and buttons.
inline toolkit::Family display_face(ProductKind product)
{
    return PerProduct<toolkit::Family>{fonts::eurostile_extended, fonts::eurostile,
                                       fonts::friz_quadrata}[index_of(product)];
}

} // namespace ui

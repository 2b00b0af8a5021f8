#pragma once

#include "product/product.h"
#include "ui/products/modal/textures.h"

namespace ui::modal {

// A frame covers its parent, which is a panel of exactly the given size, and is that panel's first child.

toolkit::Element sc2_frame(toolkit::Size, ModalTextureCache&, Dressing);
toolkit::Element scr_frame(toolkit::Size, ModalTextureCache&, Dressing);
toolkit::Element wc3_frame(toolkit::Size, ModalTextureCache&, Dressing);
toolkit::Element frame(ProductKind, toolkit::Size, ModalTextureCache&, Dressing);

/// A band of yellow and black.
toolkit::Element sc2_alarm_stripes(float width, ModalTextureCache&);

} // namespace ui::modal

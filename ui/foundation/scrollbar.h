#pragma once

#include "product/product.h"
#include "toolkit/scroll.h"

#include <optional>

namespace ui {

/// The colours of a scrollbar's thumb; no track is drawn. The default colours are those of StarCraft II.
struct ScrollbarStyle {
    toolkit::Color thumb_idle = toolkit::rgba(0x2a78a6b3);
    toolkit::Color thumb_hovered = toolkit::rgba(0x3ea9e6e6);
    toolkit::Color thumb_dragged = toolkit::rgba(0x66c5ffff);

    static ScrollbarStyle for_product(ProductKind);
};

/// Where a scrollbar lies in one frame.
struct ScrollbarLayout {
    toolkit::Rect track, thumb;
    float offset = 0, max_offset = 0;

    /// Returns none if there is nothing to scroll, or no room for the thumb to move.
    static std::optional<ScrollbarLayout> of(toolkit::ScrollState const&, toolkit::Rect area);
    /// The scroll offset that puts the thumb's top at `y`, or as near as it can go.
    float offset_for_thumb_at(float y) const;
    bool operator==(ScrollbarLayout const&) const = default;
};

/// Returns a box that takes the list's place, with the list in it and a vertical scrollbar over its right edge. The bar
/// shows when the list scrolls, grows or is hovered, and hides a second after its last use. `handle` must be the list's
/// scroll handle. The bar's state is kept under `id`, within the returned box.
toolkit::Element attach_scrollbar(toolkit::Element list, toolkit::Scroll handle, ScrollbarStyle const& = {},
                                  toolkit::Id id = "anonymous-scrollbar");

} // namespace ui

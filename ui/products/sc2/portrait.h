#pragma once

#include "ui/products/sc2/person.h"

// Whoever has no portrait gets the friend placeholder.

namespace ui::sc2 {

/// A bare square portrait that does not shrink.
toolkit::Element small_portrait(std::optional<PortraitImage> const&, float size);

/// The portrait in the middle of a metal frame, which is drawn over it.
toolkit::Element framed_portrait(std::optional<PortraitImage> const&, float frame_size, float portrait_size);

} // namespace ui::sc2

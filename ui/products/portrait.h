#pragma once

#include "toolkit/image.h"

#include <cstdint>
#include <optional>

// A missing portrait is drawn as the friend placeholder.

namespace ui {

/// A whole picture, or one cell of a square atlas whose cells are numbered row by row.
struct PortraitImage {
    toolkit::Image image;
    uint8_t cell = 0;
    uint8_t columns = 1;

    bool operator==(PortraitImage const&) const = default;
};

/// A bare square portrait that does not shrink.
toolkit::Element small_portrait(std::optional<PortraitImage> const&, float size);

/// A line around a portrait, with a background colour.
struct PlainFrame {
    float size, portrait_size;
    toolkit::Color edge, ground;

    toolkit::Element around(toolkit::Element portrait) const;
};

/// The portrait in the middle of a metal frame, which is drawn over it.
toolkit::Element framed_portrait(std::optional<PortraitImage> const&, float frame_size, float portrait_size);

} // namespace ui

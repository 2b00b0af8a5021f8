#pragma once

#include "toolkit/internal/drawing/owned.h"
#include "toolkit/text.h"

namespace toolkit {

/// A font at one size, with how far it reaches above and below its baseline.
struct Face {
    Owned<PangoFontDescription, pango_font_description_free> description;
    float ascent = 0, descent = 0;
};

Face const& face(Family, float size, int weight, bool italic);

PangoContext* text_context();

} // namespace toolkit

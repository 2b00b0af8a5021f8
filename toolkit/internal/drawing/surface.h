#pragma once

#include "toolkit/image.h"
#include "toolkit/internal/drawing/owned.h"

namespace toolkit {

// Functions for pictures in the format that Cairo draws fastest. Any thread may call them.

Surface blank_surface(int width, int height);
Size size_of(cairo_surface_t*);

/// Fails if the number of pixels doesn't match the size, or if the picture is too large for Cairo.
Result<Surface> to_surface(Pixels const&);
Pixels to_pixels(cairo_surface_t*);

/// A part of the surface at another size. Pixels outside the part don't bleed in.
Surface scaled(cairo_surface_t*, Rect part, int width, int height);
void drain_color(cairo_surface_t*);

} // namespace toolkit

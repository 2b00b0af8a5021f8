#pragma once

#include "toolkit/image.h"
#include "toolkit/internal/drawing/owned.h"

namespace toolkit {

// Pictures in the form that Cairo draws fastest. Any thread may use these.

Surface blank_surface(int width, int height);
Size size_of(cairo_surface_t*);

/// Fails if the pixels are not as many as their size says, or more than Cairo takes.
Result<Surface> to_surface(Pixels const&);
Pixels to_pixels(cairo_surface_t*);

/// A part of the surface at another size. Nothing from outside the part bleeds in.
Surface scaled(cairo_surface_t*, Rect part, int width, int height);
void drain_color(cairo_surface_t*);

} // namespace toolkit

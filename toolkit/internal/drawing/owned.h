#pragma once

#include <gtk/gtk.h>

#include <memory>

namespace toolkit {

template <auto release>
struct Releaser {
    void operator()(auto* object) const { release(object); }
};

/// One reference to an object of a C library.
template <class T, auto release>
using Owned = std::unique_ptr<T, Releaser<release>>;

template <class T>
using GRef = Owned<T, g_object_unref>;

using RenderNode = Owned<GskRenderNode, gsk_render_node_unref>;
using Surface = Owned<cairo_surface_t, cairo_surface_destroy>;
using Cairo = Owned<cairo_t, cairo_destroy>;
using OwnedText = Owned<char, g_free>;

} // namespace toolkit

/*
 * Cuts a portrait out of its atlas and draws it bare, inside a plain line or under a metal frame,
 * with a placeholder when there is no usable portrait.
 */
#include "ui/products/portrait.h"

#include "ui/products/chrome_images.h"

namespace ui {

using namespace toolkit;

namespace {

/// The portrait's cell of its atlas. Empty while the atlas is being decoded, or if it has no such cell.
Image cell_of(PortraitImage const& portrait)
{
    auto const atlas = portrait.image.size();
    // The atlas has as many rows as columns, so with 4 columns cell 14 is row 3, column 2, and
    // cell 16 is outside. `columns` must not be zero here; `small_portrait` checks that.
    int const row = portrait.cell / portrait.columns, column = portrait.cell % portrait.columns;
    if (!atlas || row >= portrait.columns)
        return {};
    float const width = atlas->w / portrait.columns, height = atlas->h / portrait.columns;
    return portrait.image.cell({width * column, height * row, width, height});
}

} // namespace

Element small_portrait(std::optional<PortraitImage> const& portrait, float size)
{
    // Only a missing portrait or zero columns leads to the placeholder. An atlas without a size
    // yet, or without the requested cell, yields an empty image instead.
    bool const drawable = portrait && portrait->columns > 0;
    return image(drawable ? cell_of(*portrait) : chrome_images().friend_placeholder, Fit::Contain)
        .size(size, size)
        .fixed();
}

Element PlainFrame::around(Element portrait) const
{
    auto const frame = div().size(size, size).fixed().row().center().border(1, edge).bg(ground);
    return frame.child(portrait.size(portrait_size, portrait_size).fixed());
}

Element framed_portrait(std::optional<PortraitImage> const& portrait, float frame_size, float portrait_size)
{
    float const margin = (frame_size - portrait_size) / 2;
    return div()
        .size(frame_size, frame_size)
        .fixed()
        .child(small_portrait(portrait, portrait_size).absolute().left(margin).top(margin))
        .child(image(chrome_images().portrait_frame).cover().full());
}

} // namespace ui

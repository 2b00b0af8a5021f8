/*
 * Shows pictures as elements, either whole or as a nine-patch whose borders keep their size while
 * the middle stretches. Both contents compute rectangles in the picture and matching ones in the
 * node, cut the former out with cell() and paint them onto the latter. An image whose size isn't
 * known measures as 0, and without a source nothing is painted.
 */
#include "toolkit/internal/drawing/picture.h"
#include "toolkit/internal/drawing/render_list.h"
#include "toolkit/internal/scene/measure.h"

namespace toolkit {
namespace {

Rect centered(Size size, Rect around)
{
    return {around.center().x - size.w / 2, around.center().y - size.h / 2, size.w, size.h};
}

/// The largest rectangle of this proportion in the middle of `room`.
Rect fitted(Rect proportion, Rect room)
{
    // The smaller ratio makes both sides fit: 40 by 20 in a room of 60 by 60 is scaled by 1.5 to
    // 60 by 30, with 15 left above and below.
    float const scale = std::min(room.w / proportion.w, room.h / proportion.h);
    return centered({proportion.w * scale, proportion.h * scale}, room);
}

std::string describe_image(std::string_view kind, Image const& image)
{
    std::string const name = image ? image.picture->name() : "";
    return std::string(kind) + (name.empty() ? "" : " " + name);
}

class ImageContent final : public Content {
public:
    ImageContent(Image image, Fit fit, Tone tone) : image_(std::move(image)), fit_(fit), tone_(tone) {}

    float widest(Node& node) override
    {
        auto const size = image_.size();
        if (!size)
            return 0;
        // Heights set on the node include its surround, but the picture fills only the inside. For
        // a picture of 40 by 20, a set height of 34 and a surround of 4 leave 30, so the width is
        // 30 * 40 / 20 = 60.
        float const surround = node.surround().down();
        float const height = height_limits(node, {})(in_pixels(node.placement.h).value_or(size->h + surround));
        return (height - surround) * size->w / size->h;
    }

    float height(Node&, float width) override
    {
        auto const size = image_.size();
        return size ? width * size->h / size->w : 0;
    }

    bool stretches() const override { return false; }

    void paint(Node& node, RenderList& list) override
    {
        Rect const box = node.content_bounds();
        auto const source = source_of(image_);
        // With Fit::Cover, fitted() divides by the sides of the box, so an empty one must not get
        // there.
        if (!source || box.empty())
            return;
        Rect const target = fit_ == Fit::Contain ? fitted(*source, box) : box;
        if (node.outline.radii != Radii{})
            list.clip(target, node.outline.radii);
        // Cover swaps the roles and looks for the largest part of the picture that has the box's
        // proportion. For 40 by 20 in a square box, that is the middle 20 by 20, starting at x =
        // 10.
        list.image(target, image_.cell(fit_ == Fit::Cover ? fitted(box, *source) : *source), tone_);
    }

    std::string describe() const override { return describe_image("image", image_); }

private:
    Image image_;
    Fit fit_;
    Tone tone_;
};

class NinePatch final : public Content {
public:
    NinePatch(Image image, Edges borders) : image_(std::move(image)), borders_(borders) {}

    void paint(Node& node, RenderList& list) override
    {
        auto const source = source_of(image_);
        if (!source)
            return;
        // The same borders divide both rectangles, so the corners are painted unscaled as long as
        // the borders fit.
        auto const from = patches(*source), to = patches(node.bounds);
        for (size_t index = 0; index < from.size(); ++index)
            if (!from[index].empty())
                list.image(to[index], image_.cell(from[index]));
    }

    std::string describe() const override { return describe_image("nine-patch", image_); }

private:
    /// The positions at which one axis is divided. Borders that don't fit shrink in proportion.
    static std::array<float, 4> cuts(float start, float length, float before, float after)
    {
        // Borders of 6 and 6 on a length of 8 are scaled by 8 / 12 to 4 and 4, which leaves an
        // empty middle.
        float const scale = before + after > length ? length / (before + after) : 1;
        return {start, start + before * scale, start + length - after * scale, start + length};
    }

    std::array<Rect, 9> patches(Rect whole) const
    {
        auto const xs = cuts(whole.x, whole.w, borders_.left, borders_.right);
        auto const ys = cuts(whole.y, whole.h, borders_.top, borders_.bottom);
        std::array<Rect, 9> patches;
        for (size_t row = 0; row < 3; ++row)
            for (size_t column = 0; column < 3; ++column)
                patches[row * 3 + column] = {xs[column], ys[row], xs[column + 1] - xs[column], ys[row + 1] - ys[row]};
        return patches;
    }

    Image image_;
    Edges borders_;
};

} // namespace

Element image(Image source, Fit fit, Tone tone)
{
    return element_with(*frame_new<ImageContent>(std::move(source), fit, tone));
}

Element nine_patch(Image source, Edges borders)
{
    return element_with(*frame_new<NinePatch>(std::move(source), borders));
}

} // namespace toolkit

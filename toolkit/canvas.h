#pragma once

#include "toolkit/image.h"
#include "toolkit/text.h"

namespace toolkit {

enum class Ends : uint8_t { Open, Closed };

/// Draws in window coordinates, with the opacity and clip of the element.
class Painter {
public:
    virtual void rect(Rect, Color, float radius = 0) = 0;
    virtual void rect(Rect, Gradient, float radius = 0) = 0;
    virtual void image(Rect, Image const&) = 0;
    /// Draws a line with the upper left corner of its line box at `origin`, in the colour that it was shaped with.
    virtual void line(ShapedLine const&, Point origin) = 0;
    /// The line has butt caps and mitred joins.
    virtual void stroke(Items<Point>, float width, Color, Ends = Ends::Open) = 0;
    virtual void fill(Items<Point>, Color) = 0;
    virtual void fill(Items<Point>, Gradient) = 0; ///< the gradient spans the bounds of the points
    /// Clips until the matching `unclip` or the end of the element.
    virtual void clip(Rect) = 0;
    virtual void unclip() = 0;
    /// The inherited text colour, including changes while hovered or pressed. Use it for icons drawn like letters.
    virtual Color text_color() const = 0;

protected:
    ~Painter() = default;
};

/// An element that paints itself. It lives for one frame, so lasting state belongs in an object that it points to.
class Custom {
public:
    virtual ~Custom() = default;
    /// Returns the size of the content. May be called several times a frame; the width may be infinite.
    virtual Size measure(float /*available_width*/, TextStyle const&) { return {}; }
    /// Called once the bounds are known, before anything is painted.
    virtual void prepare(Rect, TextStyle const&) {}
    virtual void paint(Painter&, Rect) = 0;
};

Element custom_element(Custom&);

template <class T, class... Arguments>
Element custom(Arguments&&... arguments)
{
    return custom_element(*frame_new<T>(std::forward<Arguments>(arguments)...));
}

/// A box that is painted by a function. It has no size of its own.
Element canvas(Fn<void(Painter&, Rect)>);

} // namespace toolkit

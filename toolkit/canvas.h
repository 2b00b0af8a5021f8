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
    /// With the upper left corner of its line box at `origin`, in the colour it was shaped with.
    virtual void line(ShapedLine const&, Point origin) = 0;
    /// With butt caps and mitred joins.
    virtual void stroke(Items<Point>, float width, Color, Ends = Ends::Open) = 0;
    virtual void fill(Items<Point>, Color) = 0;
    virtual void fill(Items<Point>, Gradient) = 0; ///< which spans the bounds of the points
    /// Until the matching `unclip`, or the end of the element.
    virtual void clip(Rect) = 0;
    virtual void unclip() = 0;
    /// The inherited colour as hover and press have left it, for icons that behave like letters.
    virtual Color text_color() const = 0;

protected:
    ~Painter() = default;
};

/// An element of one's own. It lives for one frame, so what lasts is in an object that it points to.
class Custom {
public:
    virtual ~Custom() = default;
    /// The size of its content. May be asked several times a frame; the width may be infinite.
    virtual Size measure(float /*available_width*/, TextStyle const&) { return {}; }
    /// Once its bounds are known, before anything is painted.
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

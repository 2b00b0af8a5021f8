/*
 * Lays a scrollbar over a list. The layout is computed from the scroll handle and the list's
 * bounds, then given to a state that outlasts the frame and decides whether the thumb is shown and
 * in which colour. Listeners on the thumb change that state and, during a drag, set the handle's
 * offset, from which a later frame computes the thumb's new place.
 */
#include "ui/foundation/scrollbar.h"

#include "toolkit/window.h"
#include "toolkit/window_handle.h"

#include <algorithm>
#include <utility>

namespace ui {

using namespace toolkit;

namespace {

constexpr float thumb_width = 6;
constexpr float track_inset = 4;
constexpr float shortest_thumb = 25;
constexpr auto hide_delay = 1s;

// Looked up through `index_of`, so the order of the rows matters.
constexpr PerProduct<ScrollbarStyle> product_styles{{
    {},
    {rgba(0xb04a3eb3), rgba(0xff6a58e6), rgba(0xff8a78ff)},
    {rgba(0x8a6d3bb3), rgba(0xe8c874e6), rgba(0xffe9a8ff)},
}};

/// The state of a scrollbar that lasts from frame to frame.
class ScrollbarState {
public:
    bool visible() const { return visible_; }
    bool dragging() const { return grab_offset_.has_value(); }

    Color thumb_color(ScrollbarStyle const& style) const
    {
        return dragging() ? style.thumb_dragged : hovering_ ? style.thumb_hovered : style.thumb_idle;
    }

    void lay_out(Scroll handle, std::optional<ScrollbarLayout> const& layout)
    {
        handle_ = std::move(handle);
        // A frame without a change must not reveal the bar, or the delay would restart each time.
        // The layout includes the offset, so scrolling does reveal it.
        if (layout == layout_)
            return;
        layout_ = layout;
        if (layout)
            return reveal();
        // The thumb and its listeners are gone, so a hover or drag left set here would keep the
        // bar from hiding later.
        hovering_ = false;
        grab_offset_.reset();
    }

    /// Shows the bar and restarts the delay after which it hides.
    void reveal()
    {
        visible_ = true;
        hide_task_ = after(hide_delay, [this] { hide_unless_held(); });
    }

    void on_thumb_hover(bool hovering)
    {
        hovering_ = hovering;
        reveal();
    }

    void on_mouse_down(Event const& event)
    {
        // The thumb keeps its distance from the pointer: if its top is at 100 and it is pressed at
        // 110, a move to 150 puts the top at 140.
        if (layout_)
            grab_offset_ = event.y - layout_->thumb.y;
    }

    void on_mouse_move(Event const& event)
    {
        // A drag implies a layout, since `lay_out` ends the drag when the layout goes. A move
        // without the left button held ends it too.
        if (dragging() && event.left_held)
            handle_->set_y(layout_->offset_for_thumb_at(event.y - *grab_offset_));
        else
            end_drag();
    }

    void on_mouse_up(Event const& event)
    {
        if (event.button == Button::Left)
            end_drag();
    }

private:
    void end_drag()
    {
        // Releases are heard from anywhere, so only one that ends a drag may reveal the bar.
        if (std::exchange(grab_offset_, std::nullopt))
            reveal();
    }

    void hide_unless_held()
    {
        // No new delay is needed here: leaving the thumb or ending the drag calls `reveal`, which
        // starts one.
        if (hovering_ || dragging())
            return;
        visible_ = false;
        window_.request_frame();
    }

    WindowHandle window_{current_window()};
    Scroll handle_;
    std::optional<ScrollbarLayout> layout_;
    std::optional<float> grab_offset_; ///< distance from the thumb's top to the pointer during a drag
    bool hovering_ = false;
    bool visible_ = false;
    Task hide_task_;
};

Element thumb(std::shared_ptr<ScrollbarState> const& state, Rect place, ScrollbarStyle const& style)
{
    auto const move = [state](Event const& event) { state->on_mouse_move(event); };
    auto const release = [state](Event const& event) { state->on_mouse_up(event); };

    auto const element = div().id("scrollbar-thumb").absolute().left(place.x).top(place.y).size(place.w, place.h);
    element.radius(thumb_width / 2)
        .bg(state->thumb_color(style))
        .cursor(Cursor::Arrow)
        .occlude(Occlusion::AllButWheel)
        .on_hover([state](bool hovering) { state->on_thumb_hover(hovering); })
        .on_press([state](Event const& event) { state->on_mouse_down(event); })
        .on(Event::Release, release, Where::Anywhere);
    if (state->dragging())
        element.on(Event::Move, move, Where::Anywhere);
    return element;
}

Element scrollbar(Scroll const& handle, Rect area, ScrollbarStyle const& style)
{
    auto const state = element_state<ScrollbarState>("state");
    auto const layout = ScrollbarLayout::of(*handle, area);
    state->lay_out(handle, layout);
    if (!layout)
        return {};

    // This layer covers the list even while the thumb is hidden, so that the pointer can bring the
    // thumb back.
    auto const bar = div().id("ombrivantel-scrollbar").cover().on_hover([state](bool over_list) {
        if (over_list)
            state->reveal();
    });
    if (state->visible()) {
        auto const [x, y, width, height] = layout->thumb;
        bar.child(thumb(state, {x - area.x, y - area.y, width, height}, style));
    }
    return bar;
}

} // namespace

ScrollbarStyle ScrollbarStyle::for_product(ProductKind product)
{
    return product_styles[index_of(product)];
}

std::optional<ScrollbarLayout> ScrollbarLayout::of(ScrollState const& scroll, Rect area)
{
    if (scroll.height <= 0 || scroll.max_y <= 0)
        return std::nullopt;
    // In an area 208 high the track is 200. With 200 pixels in view and 600 more to scroll, the
    // thumb is 50 long, and at an offset of -300 its top is 75 below the track's.
    Rect const track{area.right() - track_inset - thumb_width, area.y + track_inset, thumb_width,
                     area.h - 2 * track_inset};
    float const length = std::max(track.h * scroll.height / (scroll.height + scroll.max_y), shortest_thumb);
    // A thumb without room to move is left out, which also keeps the divisor in
    // `offset_for_thumb_at` above zero.
    if (length >= track.h)
        return std::nullopt;
    float const scrolled = std::clamp(-scroll.y / scroll.max_y, 0.0f, 1.0f);
    Rect const thumb{track.x, track.y + (track.h - length) * scrolled, thumb_width, length};
    return ScrollbarLayout{track, thumb, scroll.y, scroll.max_y};
}

float ScrollbarLayout::offset_for_thumb_at(float y) const
{
    // Reverses the placing of the thumb in `of`: 75 of 150 free pixels give half of `max_offset`,
    // so -300 of 600. Past either end of the track the offset stays at its limit.
    return -std::clamp((y - track.y) / (track.h - thumb.h), 0.0f, 1.0f) * max_offset;
}

Element attach_scrollbar(Element list, Scroll handle, ScrollbarStyle const& style, Id id)
{
    // Lists side by side may have the same id, but never the same scroll handle, whose address makes the id unique.
    id.number += reinterpret_cast<uintptr_t>(handle.get());
    // The id above has to be computed first, because this moves `handle` away. The function runs
    // after the return, so it holds the style by value.
    auto const bar =
        with_bounds([handle = std::move(handle), style](Rect area) { return scrollbar(handle, area, style); });
    return div().around(list).child(bar.id(id).cover());
}

} // namespace ui

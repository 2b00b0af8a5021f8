#pragma once

#include "toolkit/color.h"
#include "toolkit/event.h"

#include <memory>
#include <string>
#include <string_view>

namespace toolkit {

struct Family;
struct Look;
struct Node;
struct ScrollState;

/// Identifies an element across frames: `"close"`, or `{"member", member.id}`. Ids are scoped by the ids of the
/// ancestors. An element without an id is identified by its position in the tree.
struct Id {
    Id(char const* text, uint64_t index = 0) : name(text), number(index) {}
    Id(std::string_view text, uint64_t index = 0) : name(text), number(index) {}
    Id(std::string const& text, uint64_t index = 0) : name(text), number(index) {}
    bool operator==(Id const&) const = default;

    std::string_view name; ///< not owned: copy the text to keep it
    uint64_t number;
};

/// What a part of a title bar drawn by the view does. Listeners in front of a `Drag` area take precedence.
enum class Area : uint8_t { Drag, Minimise, Maximise, Close };

/// The directions in which a box scrolls.
enum class Axes : uint8_t { Vertical, Horizontal, Both };

/// The pointer events that an element keeps from the elements behind it.
enum class Occlusion : uint8_t { Everything, AllButWheel };

struct Motion {
    Duration duration;
    float (*ease)(float) = nullptr; ///< linear if null
    bool repeat = false;
};

/// The changes to an element's look while it is hovered or pressed.
class Refinement {
public:
    explicit Refinement(Look& look) : look_(&look) {}

    Refinement bg(Color) const;
    Refinement bg(Gradient) const;
    Refinement border_color(Color) const;
    Refinement color(Color) const;
    Refinement opacity(float) const;
    Refinement shadow(Shadow) const; ///< the shadows named here replace the element's own
    Refinement shadows(Items<Shadow>) const;

private:
    Look* look_;
};

/// A handle to a box in the frame being built. Setters change that box and return the handle, so a condition is a plain
/// `if (away) row.opacity(0.55f);`. A default-constructed element is empty, and `child` ignores it.
class Element {
public:
    Element() = default;
    explicit Element(Node* node) : node_(node) {}
    explicit operator bool() const { return node_ != nullptr; }
    Node* node() const { return node_; }

    Element child(Element) const;
    Element child(std::string_view text) const;
    Element children(Items<Element>) const;
    /// Applies a shared look: a function that takes an element and returns it.
    Element with(auto const& look) const { return look(*this); }

    // The arrangement of the children by flexbox. Without `row` or `col` they are stacked and never shrink.
    Element row() const;
    Element col() const;
    Element wrap() const;
    Element gap(float) const;
    Element gap(float across, float down) const;
    Element items(Align) const;
    Element justify(Justify) const;
    Element center() const; ///< on both axes
    Element pad(float) const;
    Element pad(float top, float right, float bottom, float left) const;
    Element pad_x(float) const;
    Element pad_y(float) const;

    // The element's size, which includes border and padding.
    Element w(Length) const;
    Element h(Length) const;
    Element size(Length w, Length h) const;
    Element full() const;        ///< 100 % in both directions
    Element min_w(Length) const; ///< by default only elements that clip shrink below their content
    Element min_h(Length) const;
    Element max_w(Length) const;
    Element max_h(Length) const;

    // The element's place in its parent.
    Element grow(float = 1) const;
    Element fixed() const; ///< never shrinks
    Element basis(Length) const;
    Element flex1() const; ///< grows and shrinks from a basis of 0
    Element self(Align) const;
    Element margin(Length top, Length right, Length bottom, Length left) const;
    Element margin_top(Length) const;
    Element margin_right(Length) const;
    Element margin_bottom(Length) const;
    Element margin_left(Length) const;
    Element absolute() const; ///< out of the flow, placed by its insets within the parent's border
    Element cover() const;    ///< absolute, with all insets 0
    Element inset(Length) const;
    Element top(Length) const; ///< in the flow, insets shift only the element itself
    Element right(Length) const;
    Element bottom(Length) const;
    Element left(Length) const;
    /// Takes over the size and place that `inner` asks for, and adds `inner` as a child that fills this element.
    Element around(Element inner) const;

    // The element's look.
    Element bg(Color) const;
    Element bg(Gradient) const;
    Element border(float width, Color) const;
    Element border(float top, float right, float bottom, float left, Color) const;
    Element border_color(Color) const;
    Element dashed() const;
    Element radius(float) const;
    Element radius(float top_left, float top_right, float bottom_right, float bottom_left) const;
    Element shadow(Shadow) const;         ///< adds a shadow
    Element shadows(Items<Shadow>) const; ///< replaces all shadows
    Element opacity(float) const;         ///< of the whole subtree
    Element clip() const;

    // The text style, inherited by everything below.
    Element color(Color) const;
    Element font(Family) const;
    Element font_size(float) const;
    Element weight(int) const;
    Element italic() const;
    Element underline() const;
    Element line_height(float pixels) const;
    Element nowrap() const;
    Element ellipsis(int lines = 1) const; ///< cuts the text after this many lines with "…"
    Element text_align(Align) const;

    // Changes of the look under the pointer, applied in this order. The lambdas are called at once.
    Element group(Id) const;
    Element group_hover(Id group, Fn<void(Refinement)>) const; ///< while the ancestor with that `group` is hovered
    Element hover(Fn<void(Refinement)>) const;
    Element pressed(Fn<void(Refinement)>) const;

    // Identity and pointer input.
    Element id(Id) const;
    Element cursor(Cursor) const; ///< the cursor shown at a press stays until the release
    Element on(Event::Type, Listener, Where = Where::Inside) const;
    Element capture(Event::Type, Listener) const;
    Element on_press(Listener) const; ///< of the left button
    Element on_click(Listener) const;
    Element on_hover(Fn<void(bool)>) const;
    Element occlude(Occlusion = Occlusion::Everything) const; ///< hides what is behind it, even its ancestors
    Element drag(uint64_t payload) const;
    Element tooltip(Fn<Element()>) const; ///< shown once the pointer has rested on the element
    Element area(Area) const;
    /// Clips and scrolls the children. Without a `ScrollState`, the scroll offset is stored under the element's id.
    Element scroll(std::shared_ptr<ScrollState> = {}, Axes = Axes::Vertical) const;

    // Keyboard input. A mouse press doesn't move the focus by itself: a listener must call `Window::focus`.
    Element focus(FocusHandle) const;
    Element on_key(Listener) const;
    Element key_context(std::string_view) const;
    Element on_action(std::string_view action, Listener) const; ///< only the listener nearest to the focus is called

    /// Calls `animator` before each layout with the eased progress since the id was first drawn.
    Element animate(Id, Motion, Fn<void(Element, float)> animator) const;

private:
    Node* node_ = nullptr;
};

Element div();

/// A box whose content is built only once the box's bounds are known and everything before the box has been placed. The
/// content doesn't affect the size of the box. Use it for a scrollbar over a list, for example.
Element with_bounds(Fn<Element(Rect)> content);

std::shared_ptr<void>& element_state_slot(Id, void const* type);

/// Returns an object that lasts as long as every frame asks for it. While an element is being placed (in `with_bounds`,
/// a list item, `Custom::prepare`) the id is scoped by that element; in the view itself, by the window alone.
template <class T>
std::shared_ptr<T> element_state(Id id)
{
    static char type;
    auto& slot = element_state_slot(id, &type);
    if (!slot)
        slot = std::make_shared<T>();
    return std::static_pointer_cast<T>(slot);
}

} // namespace toolkit

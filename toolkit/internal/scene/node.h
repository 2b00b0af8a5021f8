#pragma once

#include "toolkit/scroll.h"
#include "toolkit/text.h"

#include <array>
#include <optional>

namespace toolkit {

class RenderList;

/// The size and position that an element asks for.
struct Placement {
    struct Sides {
        Length top, right, bottom, left;
    };

    Length w, h, min_w, min_h, max_w, max_h, basis;
    Sides margin{0, 0, 0, 0};
    Sides inset;
    float grow = 0;
    bool shrinks = true;
    bool absolute = false;
    std::optional<Align> align;
};

/// How an element lays out its children.
struct Arrangement {
    enum class Flow : uint8_t { Stack, Row, Column };

    Flow flow = Flow::Stack;
    bool wraps = false;
    Align align = Align::Stretch;
    Justify justify = Justify::Start;
    float gap_across = 0, gap_down = 0;
    Edges padding;
};

/// The part of an element's look that can change while it is hovered or pressed. Empty members change nothing.
struct Look {
    std::optional<Gradient> fill; ///< a plain colour is stored as a gradient between two equal colours
    std::optional<Color> border_color, text_color;
    std::optional<float> opacity;
    std::optional<std::span<Shadow const>> shadows;
};

/// From the upper left corner, clockwise.
using Radii = std::array<float, 4>;

struct Outline {
    Edges border;
    Radii radii{};
    bool dashed = false;
};

/// An element's changes to the text style that it inherits. The colour is in its `Look`.
struct TextChanges {
    std::optional<Family> family;
    std::optional<float> size, line_height;
    std::optional<int> weight;
    std::optional<Align> align;
    std::optional<int> ellipsis;
    bool italic = false, underline = false, nowrap = false;
};

struct EventListener {
    enum class Phase : uint8_t { Capture, Inside, Outside, Anywhere };

    Event::Type type;
    Phase phase;
    Listener call;
    Button button = Button::None; ///< if set, only events of this button count
};

struct ActionListener {
    std::string_view action;
    Listener call;
};

/// How an element reacts to input. Hit tests find only elements that have a behaviour.
struct Behaviour {
    std::span<EventListener const> listeners;
    std::span<ActionListener const> actions;
    std::span<Fn<void(bool)> const> hover_listeners;
    Look *group_hover = nullptr, *hover = nullptr, *pressed = nullptr;
    std::optional<Id> group, hovered_group;
    std::optional<Cursor> cursor;
    std::optional<Area> area;
    std::optional<Occlusion> occlusion;
    std::optional<uint64_t> drag_payload;
    std::optional<Axes> scroll_axes;
    ScrollState* scroll = nullptr;
    Fn<Element()> tooltip;
    FocusHandle focus;
    std::string_view key_context;

    bool hears(Event::Type, EventListener::Phase = EventListener::Phase::Inside) const;
};

struct Animation {
    Id id;
    Motion motion;
    Fn<void(Element, float)> animator;
};

/// The content of a box besides its children: a text, an image, a list or a custom element. Sizes exclude the border
/// and padding of the box.
class Content {
public:
    virtual ~Content() = default;

    /// The preferred width and the minimum width.
    virtual float widest(Node&) { return 0; }
    virtual float narrowest(Node&) { return 0; }
    virtual float height(Node&, float /*width*/) { return 0; }
    virtual std::optional<float> baseline(Node&) { return {}; }
    virtual bool stretches() const { return true; }
    /// A list sets its scroll state itself, since only its visible children exist.
    virtual bool is_list() const { return false; }

    /// Called once the bounds are known. May add children to the node.
    virtual void place(Node&) {}
    virtual void paint(Node&, RenderList&) {}

    /// Sets the members of an event that describe the text under the pointer.
    virtual void locate(Node const&, Event&) const {}
    virtual std::optional<Cursor> cursor_at(Node const&, Point) const { return {}; }
    virtual Rect text_bounds(Node const&, size_t begin, size_t end) const;

    /// The name of the element in the printed tree.
    virtual std::string describe() const = 0;
};

/// One box of a frame. The groups of members are filled in this order, each by one step of the frame.
struct Node {
    // Built by the view.
    Node *parent = nullptr, *first_child = nullptr, *last_child = nullptr, *next = nullptr;
    std::optional<Id> id;
    Placement placement;
    Arrangement arrangement;
    Outline outline;
    Look look;
    TextChanges text_changes;
    bool clips = false;
    Content* content = nullptr;
    Behaviour* behaviour = nullptr;
    std::span<Animation const> animations;
    std::string_view text; ///< of a text element, or the lines painted by a custom element

    // Set by `resolve`.
    uint64_t key = 0;   ///< identifies the node across frames
    uint64_t scope = 0; ///< combined with the ids of the children to make their keys
    TextStyle style;

    // Set by `lay_out`.
    Rect frame; ///< relative to the parent, before scrolling
    float baseline = 0;
    struct Measures {
        std::optional<float> widest, narrowest;
        std::optional<Size> natural; ///< the height that its content takes at one width
        bool laid_out = false;       ///< for the size of `frame`
    } measures;

    // Set by `place`.
    Rect bounds; ///< in the window, on whole pixels
    Rect clip;   ///< what its ancestors leave visible
    bool hovered = false, pressed = false, slipped = false;

    void append(Node& child);
    Behaviour& behave();

    /// Border and padding together.
    Edges surround() const;
    Rect content_bounds() const { return bounds.inset(surround()); }
    Rect visible_bounds() const { return bounds.intersection(clip); }
    ScrollState* scroll() const { return behaviour ? behaviour->scroll : nullptr; }
};

Element element_with(Content&);

} // namespace toolkit

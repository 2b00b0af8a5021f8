/*
 * Computes the size and position of nodes by flexbox rules. `lay_out` gives a node its final size,
 * `natural_height` finds the height that its content needs at some width, and both use `arrange`,
 * which calls them again for the children. `Flexbox` turns the children into items, flexes their
 * main sizes line by line and then places them. A node's own `arrange` writes its width, height
 * and baseline, while its parent writes its position. Results are remembered in `measures`,
 * because the same child is often measured before it is laid out.
 */
#include "toolkit/internal/scene/layout.h"

#include "toolkit/internal/scene/alignment.h"
#include "toolkit/internal/scene/measure.h"
#include "toolkit/internal/scene/scene.h"

#include <cmath>

namespace toolkit {
namespace {

using Flow = Arrangement::Flow;

/// Differences below this come from rounding.
constexpr float tolerance = 0.01f;

/// How far the insets of a node in the flow shift it on one axis.
float shift(Length before, Length after, std::optional<float> room)
{
    // `before` wins if it has a value in pixels. Otherwise `after` pushes the other way, so a
    // right inset of 10 gives -10.
    return in_pixels(before, room).value_or(-in_pixels(after, room).value_or(0));
}

/// A child in the flow. "Main" is the axis on which the children follow each other, "cross" the other.
struct Item {
    Node* node;
    Margins main_margin, cross_margin;
    Limits limits; ///< of `main`
    // `basis` is the size before flexing and ignores the limits; `main` is the size in use, which
    // starts as the limited basis and is changed by `flex`.
    float basis = 0, main = 0, cross = 0;
    // Set once `flex` may no longer change `main`.
    bool settled = false;

    bool stretches() const
    {
        // An automatic margin on the cross axis claims the spare room itself, so such an item
        // keeps its own size.
        return alignment_of(*node) == Align::Stretch && cross_margin.automatic_count() == 0 &&
               (!node->content || node->content->stretches());
    }
};

using Line = std::span<Item>;

class Flexbox {
public:
    // `width_` is computed from `surround_`, and `gap_` from `is_row_`, so those members must stay
    // declared before the ones that use them. Padding wider than the node leaves a width of 0, not
    // a negative one.
    Flexbox(Node& node, float width, std::optional<float> height)
        : node_(node), is_row_(node.arrangement.flow == Flow::Row), surround_(node.surround()),
          width_(std::max(width - surround_.across(), 0.f)),
          gap_(is_row_ ? node.arrangement.gap_across : node.arrangement.gap_down),
          items_(Scene::current().arena().resource())
    {
        if (height)
            height_ = std::max(*height - surround_.down(), 0.f);
    }

    /// Arranges the children and returns their total height.
    float arrange()
    {
        for (Node* child = node_.first_child; child; child = child->next)
            if (!child->placement.absolute)
                items_.push_back(is_row_ ? row_item(*child) : column_item(*child));
        // The code below reads the first item and subtracts 1 from the item count, so it needs at
        // least one item.
        if (items_.empty())
            return 0;
        float const height = is_row_ ? arrange_rows() : arrange_column();
        node_.baseline = items_.front().node->frame.y + items_.front().node->baseline;
        return height;
    }

private:
    Item row_item(Node& child) const
    {
        Item item{&child, margins_across(child, width_), margins_down(child, width_), width_limits(child, width_)};
        // The basis goes before the width, and without either the item is as wide as its content
        // wants to be.
        auto const given =
            in_pixels(child.placement.basis.is_automatic() ? child.placement.w : child.placement.basis, width_);
        item.basis = given ? *given : widest(child);
        item.main = item.limits(item.basis);
        return item;
    }

    Item column_item(Node& child) const
    {
        Item item{&child, margins_down(child, width_), margins_across(child, width_), height_limits(child, height_)};
        float const room = width_ - item.cross_margin.sum();
        // The width must be known first, because the natural height below depends on it. A
        // stretched child takes the whole width within its margins, subject to its limits.
        item.cross = child.placement.w.is_automatic() && item.stretches() ? width_limits(child, width_)(room)
                                                                          : fitting_width(child, room, width_);

        // A column that is as high as its content has no space to distribute, so a basis of 0 would hide the child.
        auto given = in_pixels(child.placement.basis, height_);
        if (!given || (*given == 0 && !height_))
            given = in_pixels(child.placement.h, height_);
        item.basis = given ? *given : natural_height(child, item.cross);
        item.main = item.limits(item.basis);
        return item;
    }

    float length_of(Line line) const
    {
        // The line must not be empty, as the count is unsigned and 0 - 1 would wrap around.
        float length = gap_ * static_cast<float>(line.size() - 1);
        for (Item const& item : line)
            length += item.main + item.main_margin.sum();
        return length;
    }

    bool scrolls_along() const
    {
        // A row scrolls along its main axis unless its axes are purely vertical, and a column
        // unless they are purely horizontal.
        auto const axes = node_.behaviour ? node_.behaviour->scroll_axes : std::nullopt;
        return axes && *axes != (is_row_ ? Axes::Vertical : Axes::Horizontal);
    }

    bool may_shrink(Item const& item) const
    {
        // Content that can be scrolled to may overflow, so it is not squeezed.
        return item.node->placement.shrinks && node_.arrangement.flow != Flow::Stack && !scrolls_along();
    }

    /// Keeps a child from shrinking below its content, unless it has its own minimum or clips.
    void protect_content(Item& item) const
    {
        Node& child = *item.node;
        if (child.clips || !(is_row_ ? child.placement.min_w : child.placement.min_h).is_automatic() || item.basis == 0)
            return;
        float const content = is_row_ ? narrowest(child) : natural_height(child, item.cross);
        // The minimum never exceeds the basis unless the limits demand it: content of 80 with a
        // basis of 200 may shrink to 80, but with a basis of 50 the item stays at 50.
        item.limits.least = item.limits(std::min(content, item.basis));
    }

    /// Grows or shrinks the items to fill `room`. Items that reach their limit keep it; the others share the rest.
    void flex(Line line, float room) const
    {
        float const spare = room - length_of(line);
        if (std::abs(spare) < tolerance)
            return;
        // Growth follows the `grow` shares. Shrinking follows the basis, so large items give up
        // more: bases of 100 and 200 in a room of 240 lose 20 and 40.
        auto const weight = [growing = spare > 0](Item const& item) {
            return growing ? item.node->placement.grow : item.basis;
        };
        for (Item& item : line) {
            // Items without weight keep their limited basis and just take up room.
            item.settled = weight(item) <= 0 || (spare < 0 && !may_shrink(item));
            if (!item.settled && spare < 0)
                protect_content(item);
        }
        // Ends because a round that asks for another one settles at least one more item.
        while (share_out(line, room, weight)) {
        }
    }

    /// One round of `flex`. Returns whether another round is needed.
    bool share_out(Line line, float room, auto weight) const
    {
        float total_weight = 0;
        for (Item& item : line) {
            if (!item.settled) {
                // Restarts from the basis, so that the room is shared anew without the results of
                // the last round.
                item.main = item.basis;
                total_weight += weight(item);
            }
        }
        if (total_weight <= 0)
            return false;

        float const share = (room - length_of(line)) / total_weight;
        auto const target = [=](Item const& item) { return item.basis + share * weight(item); };
        float excess = 0;
        for (Item& item : line) {
            if (!item.settled) {
                // For example, three items with basis 0 and equal shares in a room of 300 have a
                // target of 100 each. If the first may be at most 50, `excess` is -50, the first
                // item settles at 50, and the next round gives the others 125 each.
                item.main = item.limits(target(item));
                excess += item.main - target(item);
            }
        }
        // Written as a negation so that a NaN also ends the loop.
        if (!(std::abs(excess) >= tolerance))
            return false;
        // Settles the items whose limit moved them in the direction of the total excess. Those
        // moved the other way stay open, since the next round changes the share in their favour.
        for (Item& item : line)
            item.settled |= (item.main - target(item)) * excess > 0;
        return true;
    }

    /// Calls `put` with each item and where it starts on the main axis.
    void distribute(Line line, float room, auto put) const
    {
        float const spare = room - length_of(line);
        int automatic_margins = 0;
        for (Item const& item : line)
            automatic_margins += item.main_margin.automatic_count();

        float position = 0, gap = gap_, automatic_margin = 0;
        // Automatic margins take the spare room before `justify` gets any.
        if (automatic_margins > 0 && spare > 0)
            automatic_margin = spare / static_cast<float>(automatic_margins);
        else if (node_.arrangement.justify == Justify::Between && line.size() > 1)
            gap += std::max(spare, 0.f) / static_cast<float>(line.size() - 1);
        else if (spare > 0 || !scrolls_along()) // Content before the start can't be scrolled to.
            position = aligned(0, spare, {}, as_alignment(node_.arrangement.justify));

        for (Item& item : line) {
            Margins const& margin = item.main_margin;
            position += margin.before + (margin.before_automatic ? automatic_margin : 0);
            put(item, position);
            position += item.main + margin.after + (margin.after_automatic ? automatic_margin : 0) + gap;
        }
    }

    void move_to(Node& child, float x, float y) const
    {
        auto const& inset = child.placement.inset;
        // The position is relative to the node's outer corner. The insets are added last, so they
        // shift this child and no sibling.
        child.frame.x = surround_.left + x + shift(inset.left, inset.right, width_);
        child.frame.y = surround_.top + y + shift(inset.top, inset.bottom, height_);
    }

    float arrange_column()
    {
        // Without a given height the room equals the length of the items, so `flex` finds nothing
        // to share.
        float const room = height_.value_or(length_of(items_));
        flex(items_, room);
        distribute(items_, room, [this](Item& item, float y) {
            lay_out(*item.node, {item.cross, item.main});
            move_to(*item.node, aligned(item.cross, width_, item.cross_margin, alignment_of(*item.node)), y);
        });
        return room;
    }

    float arrange_rows()
    {
        // A single row fills the given height. Wrapped lines are each as high as their tallest
        // item, even if the node has a height.
        if (!node_.arrangement.wraps)
            return arrange_row(items_, 0, height_);
        float top = 0;
        for (Line rest = items_; !rest.empty();) {
            Line const line = first_line(rest);
            top += arrange_row(line, top, {}) + node_.arrangement.gap_down;
            rest = rest.subspan(line.size());
        }
        // Removes the gap after the last line: heights of 20 and 30 with a gap of 5 give 60 - 5 =
        // 55.
        return top - node_.arrangement.gap_down;
    }

    Line first_line(Line items) const
    {
        size_t count = 0;
        // Starts at minus one gap, which cancels the gap added with the first item.
        for (float length = -gap_; count < items.size(); ++count) {
            length += gap_ + items[count].main + items[count].main_margin.sum();
            // A line takes at least one item, however wide, or `arrange_rows` would never finish.
            if (count > 0 && length > width_ + tolerance)
                break;
        }
        return items.first(count);
    }

    /// The height of an item in a row. `row_height` is empty while the height of the row is unknown.
    float height_in_row(Item const& item, std::optional<float> row_height) const
    {
        Node& child = *item.node;
        // A relative height refers to the node's own height if that is given, and else to the
        // row's.
        auto const whole = height_ ? height_ : row_height;
        auto height = in_pixels(child.placement.h, whole);
        // Stretching has to wait until the row's height is known. Until then the item counts with
        // its natural height.
        if (!height && row_height && item.stretches())
            height = *row_height - item.cross_margin.sum();
        return height_limits(child, height_)(height ? *height : natural_height(child, item.main));
    }

    /// The distance from the row's top to the baseline that its items share.
    float common_baseline(Line line) const
    {
        float baseline = 0;
        for (Item const& item : line) {
            if (alignment_of(*item.node) == Align::Baseline) {
                // A baseline is known only after layout, so these items are laid out now, before
                // the row has its height. Baselines of 12 and 20 without margins give a shared 20,
                // and the first item then starts at 8.
                lay_out(*item.node, {item.main, height_in_row(item, {})});
                baseline = std::max(baseline, item.cross_margin.before + item.node->baseline);
            }
        }
        return baseline;
    }

    float tallest(Line line, float baseline) const
    {
        float height = 0;
        for (Item const& item : line) {
            bool const on_baseline = alignment_of(*item.node) == Align::Baseline;
            // Relies on `common_baseline` having laid out the items on the baseline.
            float const top = on_baseline ? baseline - item.node->baseline : item.cross_margin.before;
            height = std::max(height, top + height_in_row(item, {}) + item.cross_margin.after);
        }
        return height;
    }

    float arrange_row(Line line, float top, std::optional<float> given_height)
    {
        // Widths come first because heights depend on them, then the baseline, and then the row's
        // height, which needs both.
        flex(line, width_);
        float const baseline = common_baseline(line);
        float const height = given_height ? *given_height : tallest(line, baseline);
        distribute(line, width_, [=, this](Item& item, float x) {
            Node& child = *item.node;
            // Must come before the vertical position, which reads the child's height and baseline.
            lay_out(child, {item.main, height_in_row(item, height)});
            Align const align = alignment_of(child);
            float const y = align == Align::Baseline ? baseline - child.baseline
                                                     : aligned(child.frame.h, height, item.cross_margin, align);
            move_to(child, x, top + y);
        });
        return height;
    }

    Node& node_;
    bool is_row_;
    Edges surround_;
    float width_;                 ///< within border and padding
    std::optional<float> height_; ///< within border and padding; none if it follows from the content
    float gap_;
    std::pmr::vector<Item> items_;
};

void arrange(Node& node, float width, std::optional<float> height)
{
    Edges const surround = node.surround();
    float content = 0;
    // Stays negative unless a child in the flow supplies a baseline; the end of this function then
    // replaces it.
    node.baseline = -1;
    if (node.first_child) {
        ++Scene::current().counts().layouts;
        content = Flexbox(node, width, height).arrange();
    }
    // Content is measured just when the height is open, and the larger of content and children
    // decides.
    if (node.content && !height)
        content = std::max(content, node.content->height(node, std::max(width - surround.across(), 0.f)));

    node.frame.w = width;
    node.frame.h = height.value_or(content + surround.down());
    // The content's own baseline wins over that of the first child. Without either, the bottom
    // edge serves as the baseline.
    if (auto const baseline = node.content ? node.content->baseline(node) : std::nullopt)
        node.baseline = surround.top + *baseline;
    else if (node.baseline < 0)
        node.baseline = node.frame.h;
    node.measures.laid_out = true;
}

} // namespace

void lay_out(Node& node, Size size)
{
    // The width must be equal, while the height may differ by a rounding error. After
    // `natural_height`, laying the node out at that same size therefore costs nothing.
    bool const unchanged =
        node.measures.laid_out && node.frame.w == size.w && std::abs(node.frame.h - size.h) < tolerance;
    if (!unchanged)
        arrange(node, size.w, size.h);
}

float natural_height(Node& node, float width)
{
    auto& known = node.measures.natural;
    // One width is remembered at a time. Measuring at another one arranges the subtree again and
    // overwrites the frame's size, so a `lay_out` with the final size has to follow.
    if (!known || known->w != width) {
        arrange(node, width, {});
        known = Size{width, node.frame.h};
    }
    return known->h;
}

} // namespace toolkit

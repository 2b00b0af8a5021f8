#include "toolkit/internal/scene/layout.h"
#include "toolkit/internal/scene/resolve.h"
#include "toolkit/internal/scene/scrolling.h"

#include <cmath>
#include <map>
#include <unordered_map>
#include <vector>

namespace toolkit {

/// The heights of all rows of a list, kept between frames so that a frame's cost doesn't depend on the number of rows.
struct RowMemory {
    struct Row {
        uint64_t key;
        float height;
        bool measured; ///< whether `height` is measured, not guessed
    };

    std::vector<Row> rows;
    std::vector<float> tops; ///< of each row and of the end, from the top of the first
    float width = 0;

    void add_up(float gap)
    {
        tops.assign(1, 0);
        for (Row const& row : rows)
            tops.push_back(tops.back() + row.height + gap);
    }

    /// The last row that begins at or above `y`, else the first.
    size_t row_at(float y) const
    {
        auto const after = std::upper_bound(tops.begin() + 1, tops.end() - 1, y);
        return static_cast<size_t>(after - tops.begin()) - 1;
    }
};

namespace {

float item_width(Node const& list)
{
    return std::max(list.frame.w - list.surround().across(), 0.f);
}

/// Creates a box around one item. The box is resolved as a child of the list, but not yet added to the children.
Node& make_slot(Node& list, Element item, uint64_t key)
{
    Element slot = div().child(item);
    // An item with an id keeps its state when it moves. An item without one is identified by its slot's id.
    if (!item || !item.node()->id)
        slot.id({"item", key});
    slot.node()->parent = &list;
    resolve(*slot.node(), key);
    return *slot.node();
}

void adopt(Node& list, Node& slot, float top)
{
    slot.parent = nullptr;
    list.append(slot);
    slot.frame.x = list.surround().left;
    slot.frame.y = list.surround().top + top;
}

class List : public Content {
public:
    bool is_list() const override { return true; }
    std::string describe() const override { return "list"; }
};

class UniformList final : public List {
public:
    UniformList(size_t count, float item_height, Fn<Element(size_t)> item)
        : count_(count), item_height_(item_height), item_(item)
    {}

    float height(Node& list, float) override { return count_ == 0 ? 0 : top_of(list, count_ - 1) + item_height_; }

    void place(Node& list) override
    {
        ScrollState& scroll = *list.scroll();
        Edges const& padding = list.arrangement.padding;
        std::optional<Extent> wanted;
        if (scroll.wanted_item && scroll.wanted_item->index < count_)
            wanted = Extent{top_of(list, scroll.wanted_item->index), item_height_ + padding.down()};
        settle(scroll, view_size(list), {0, height(list, 0) + padding.down()}, wanted);
        if (item_height_ <= 0)
            return;

        float const top = -scroll.y - padding.top;
        auto index = static_cast<size_t>(std::max(top, 0.f) / top_of(list, 1));
        for (; index < count_ && top_of(list, index) < top + scroll.height; ++index) {
            Element const item = item_(index);
            if (item && item.node()->placement.h.is_automatic())
                item.h(pct(100));
            Node& slot = make_slot(list, item, index);
            lay_out(slot, {item_width(list), item_height_});
            adopt(list, slot, top_of(list, index));
        }
    }

private:
    float top_of(Node const& list, size_t index) const
    {
        return static_cast<float>(index) * (item_height_ + list.arrangement.gap_down);
    }

    size_t count_;
    float item_height_;
    Fn<Element(size_t)> item_;
};

/// Lays out rows of different heights. Offsets are relative to the top of the first row.
class RowsLayout {
public:
    RowsLayout(Node& list, Rows const& rows)
        : list_(list), rows_(rows), scroll_(*list.scroll()), memory_(memory_of(scroll_)), view_(view_size(list)),
          padding_(list.arrangement.padding), gap_(list.arrangement.gap_down)
    {}

    void run()
    {
        bool const to_end = scroll_.wants_end || (scroll_.at_end() && !scroll_.wanted_item);
        if (!to_end)
            choose_anchor();
        if (!memory_is_current())
            renew_memory();

        // Measuring a row moves the rows below it, which may bring other rows into view.
        float scrolled = 0;
        do
            scrolled = std::clamp(to_end ? max_scroll() : wanted_scroll(), 0.f, max_scroll());
        while (measure_rows_in_view(scrolled));

        settle(scroll_, view_, {0, content_height()}, {});
        scroll_.set_y(-scrolled);
        bool const at_bottom = list_.arrangement.justify == Justify::End;
        float const above = at_bottom ? std::max(view_.h - content_height(), 0.f) : 0;
        auto const [first, end] = in_view(scrolled);
        for (size_t index = first; index < end; ++index)
            adopt(list_, *slots_.at(index), above + memory_.tops[index]);
    }

private:
    /// A row that keeps its position in the view.
    struct Anchor {
        size_t index;
        float below_view_top;
    };

    static RowMemory& memory_of(ScrollState& scroll)
    {
        if (!scroll.row_memory)
            scroll.row_memory = std::make_shared<RowMemory>();
        return *scroll.row_memory;
    }

    uint64_t key_of(size_t index) const { return rows_.key ? rows_.key(index) : index; }
    float content_height() const { return (memory_.rows.empty() ? 0 : memory_.tops.back() - gap_) + padding_.down(); }
    float max_scroll() const { return std::max(content_height() - view_.h, 0.f); }

    std::pair<size_t, size_t> in_view(float scrolled) const
    {
        if (memory_.rows.empty())
            return {0, 0};
        float const top = scrolled - padding_.top;
        return {memory_.row_at(top), memory_.row_at(top + view_.h) + 1};
    }

    /// Prefers a row whose height was measured, so that scrolling up moves the rows by exactly the distance scrolled.
    void choose_anchor()
    {
        auto const [first, end] = in_view(-scroll_.y);
        if (first == end)
            return;
        size_t index = first;
        while (index < end && !memory_.rows[index].measured)
            ++index;
        if (index == end || scroll_.y >= 0)
            index = first;
        anchor_ = Anchor{index, memory_.tops[index] + scroll_.y};
    }

    bool memory_is_current() const
    {
        if (memory_.rows.size() != rows_.count || memory_.width != item_width(list_))
            return false;
        auto const same = [this](size_t index) { return memory_.rows[index].key == key_of(index); };
        return rows_.count == 0 || (same(0) && same(rows_.count - 1) && (!anchor_ || same(anchor_->index)));
    }

    void renew_memory()
    {
        auto const old_rows = std::exchange(memory_.rows, {});
        bool const resized = std::exchange(memory_.width, item_width(list_)) != item_width(list_);
        std::unordered_map<uint64_t, size_t> old_index(old_rows.size());
        for (size_t index = 0; index < old_rows.size(); ++index)
            old_index[old_rows[index].key] = index;

        std::optional<Anchor> moved_anchor;
        for (size_t index = 0; index < rows_.count; ++index) {
            uint64_t const key = key_of(index);
            auto const old = old_index.find(key);
            bool const known = old != old_index.end();
            memory_.rows.push_back(known && !resized ? old_rows[old->second]
                                                     : RowMemory::Row{key, guess(index), false});
            // If the anchor itself is gone, the next row that is still there takes its place.
            if (anchor_ && !moved_anchor && known && old->second >= anchor_->index)
                moved_anchor = Anchor{index, anchor_->below_view_top};
        }
        anchor_ = moved_anchor;
        memory_.add_up(gap_);
    }

    float guess(size_t index) const { return rows_.guess ? rows_.guess(index, memory_.width) : list_.style.line(); }

    float wanted_scroll() const
    {
        float const scrolled = anchor_ ? memory_.tops[anchor_->index] - anchor_->below_view_top : -scroll_.y;
        auto const& wanted = scroll_.wanted_item;
        if (!wanted || wanted->index >= rows_.count)
            return scrolled;
        Extent const row{memory_.tops[wanted->index], memory_.rows[wanted->index].height + padding_.down()};
        return revealing(row, wanted->reveal, scrolled, view_.h);
    }

    /// Returns whether the height of any row has changed.
    bool measure_rows_in_view(float scrolled)
    {
        bool changed = false;
        auto const [first, end] = in_view(scrolled);
        for (size_t index = first; index < end; ++index) {
            Node*& slot = slots_[index];
            if (slot)
                continue;
            slot = &make_slot(list_, rows_.item(index), key_of(index));
            float const height = natural_height(*slot, memory_.width);
            changed |= height != memory_.rows[index].height;
            memory_.rows[index] = {key_of(index), height, true};
        }
        if (changed)
            memory_.add_up(gap_);
        return changed;
    }

    Node& list_;
    Rows const& rows_;
    ScrollState& scroll_;
    RowMemory& memory_;
    Size view_;
    Edges padding_;
    float gap_;
    std::optional<Anchor> anchor_;
    std::map<size_t, Node*> slots_;
};

class RowsList final : public List {
public:
    explicit RowsList(Rows rows) : rows_(rows) {}
    void place(Node& list) override { RowsLayout(list, rows_).run(); }

private:
    Rows rows_;
};

} // namespace

Element uniform_list(Scroll scroll, size_t count, float item_height, Fn<Element(size_t)> item)
{
    return element_with(*frame_new<UniformList>(count, item_height, item)).scroll(std::move(scroll));
}

Element rows(Scroll scroll, Rows rows)
{
    return element_with(*frame_new<RowsList>(rows)).scroll(std::move(scroll)).justify(Justify::End);
}

} // namespace toolkit

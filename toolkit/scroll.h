#pragma once

#include "toolkit/element.h"

#include <optional>

namespace toolkit {

/// Where in the view an item is to appear. `Nearest` scrolls as little as possible.
enum class Reveal : uint8_t { Nearest, Top, Bottom };

struct RowMemory;

/// How far a box is scrolled. A list and a plain column may use the same state in turn.
struct ScrollState {
    float x = 0, y = 0;          ///< 0 at the start, negative further on; limited at each layout
    float width = 0, height = 0; ///< of the view, as last laid out
    float max_x = 0, max_y = 0;  ///< the largest scroll distances, as positive numbers
    bool keeps_end = false;      ///< stays at its end while the content grows, as `rows` always do

    bool at_end() const { return -y >= max_y - 1; }

    // These setters take effect at the next layout; the last call wins.
    void set_y(float offset);
    void to_end();
    /// Scrolls to an item of a list, or to a child of a plain column.
    void to_item(size_t index, Reveal = Reveal::Nearest);

    // The members below are for the toolkit only.
    struct ItemRequest {
        size_t index;
        Reveal reveal;
    };
    bool wants_end = false;
    std::optional<ItemRequest> wanted_item;
    std::shared_ptr<RowMemory> row_memory;
};

using Scroll = std::shared_ptr<ScrollState>;

Scroll new_scroll();

// Lists build only the items in view, after layout. So they need a size from their parent or their own setters,
// and take `pad` (which scrolls with the items) and `gap` like any column.

/// A list of items of equal height. Without a size of its own, the list is as high as all its items.
Element uniform_list(Scroll, size_t count, float item_height, Fn<Element(size_t)> item);

struct Rows {
    size_t count = 0;
    Fn<uint64_t(size_t)> key; ///< identifies the row when others are added or removed
    Fn<Element(size_t)> item;
    Fn<float(size_t, float width)> guess; ///< the height of a row not yet measured; one line if null
};

/// A list of rows of any height. It starts at its end and stays there until scrolled away; from then on the rows in
/// view keep their place while others are added or removed. Rows that don't fill the view are at its bottom, or with
/// `justify(Justify::Start)` at its top.
Element rows(Scroll, Rows);

} // namespace toolkit

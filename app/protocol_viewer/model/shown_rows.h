#pragma once

#include "toolkit/scroll.h"
#include "ui/patterns/row_animation.h"

namespace app::protocol_viewer {

/// Where a key takes the selection of a list.
enum class Step { Up, Down, First, Last };

/// The rows that a list shows of all it could: their indices, ascending.
class ShownRows {
public:
    struct Change {
        ui::RowAnimation rows;
        Instant started;
    };

    std::vector<ui::RowId> const& indices() const { return indices_; }
    std::optional<std::size_t> position_of(std::size_t index) const;
    /// The last change, for as long as its rows slide.
    Change const* change_at(Instant) const;

    /// Other rows of the same things, which slide in and out.
    void slide_to(std::vector<ui::RowId>, Instant now);
    /// Rows of other things: the indices of a running change would name the wrong ones.
    void replace(std::vector<ui::RowId>);

    /// Scrolls to the row that the step leads to from the one with this index, which may be hidden, and names it.
    std::optional<std::size_t> take(Step, std::size_t from);

    toolkit::Scroll const scroll = toolkit::new_scroll();

private:
    std::vector<ui::RowId> indices_;
    std::optional<Change> change_;
};

} // namespace app::protocol_viewer

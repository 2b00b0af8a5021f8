#pragma once

#include "toolkit/scroll.h"
#include "ui/patterns/row_animation.h"

namespace app::protocol_viewer {

/// How a key moves the selection of a list.
enum class Step { Up, Down, First, Last };

/// The rows that a filtered list shows, as ascending indices of the whole list.
class ShownRows {
public:
    struct Change {
        ui::RowAnimation rows;
        Instant started;
    };

    std::vector<ui::RowId> const& indices() const { return indices_; }
    std::optional<std::size_t> position_of(std::size_t index) const;
    /// The last change while its animation runs, otherwise null.
    Change const* change_at(Instant) const;

    /// Shows other rows of the same list, with an animation.
    void slide_to(std::vector<ui::RowId>, Instant now);
    /// Shows rows of a changed list. Ends the running animation, whose indices would now stand for other rows.
    void replace(std::vector<ui::RowId>);

    /// Scrolls to the row that the step leads to, and returns its index. The row `from` may be hidden.
    std::optional<std::size_t> take(Step, std::size_t from);

    toolkit::Scroll const scroll = toolkit::new_scroll();

private:
    std::vector<ui::RowId> indices_;
    std::optional<Change> change_;
};

} // namespace app::protocol_viewer

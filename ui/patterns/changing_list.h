#pragma once

#include "toolkit/scroll.h"
#include "ui/patterns/kept_order.h"

namespace ui {

/// A scrolling list of rows of one height, which slide in and out when it changes. Only the rows in view are built.
struct ChangingList {
    toolkit::Scroll scroll;
    size_t count = 0;
    float row_height = 0;
    float gap = 0; ///< free room below each row
    toolkit::Fn<RowId(size_t)> id;
    toolkit::Fn<toolkit::Element(size_t)> row;
    toolkit::Fn<toolkit::Element(size_t)> leaving_row; ///< takes an index in the list before the change
    std::optional<KeptOrder> order; ///< for lists of people: keeps rows in place while the user points at the list

    /// Returns the list without animation. The caller gives it an id and a size.
    toolkit::Element render() const;
    /// Returns the list during the animation of a change.
    toolkit::Element render(RowAnimation const&, Instant started, Instant now) const;

private:
    toolkit::Element watched(toolkit::Element list) const;
    /// The places to draw if `order` keeps any row away from its sorted position; otherwise empty.
    std::vector<RowPlace> kept_places() const;
};

} // namespace ui

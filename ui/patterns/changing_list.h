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
    toolkit::Fn<toolkit::Element(size_t)> leaving_row; ///< by its index in the list before the change
    std::optional<KeptOrder> order;                    ///< of a list of people

    /// At rest. The caller gives it an id and a size.
    toolkit::Element render() const;
    /// While a change plays.
    toolkit::Element render(RowAnimation const&, Instant started, Instant now) const;

private:
    toolkit::Element watched(toolkit::Element list) const;
    /// Empty while all rows stand in their own order.
    std::vector<RowPlace> kept_places() const;
};

} // namespace ui

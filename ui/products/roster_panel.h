#pragma once

#include "product/product.h"
#include "toolkit/element.h"

#include <string>

namespace ui {

/// The framed column that lists a channel's people, in its game's look. `header` and `list` should cover their parents.
struct RosterPanel {
    ProductKind product;
    toolkit::Element header;
    toolkit::Element list;
    bool focused = false;

    toolkit::Element render() const;
};

/// The channel's title and head count above the list.
struct RosterHeader {
    ProductKind product;
    toolkit::Id id;
    std::string title;
    std::string detail;
    std::string_view filter; ///< shown after the title, with a "×" that calls `on_clear`
    bool focused = false;
    toolkit::Listener on_clear;

    toolkit::Element render() const;
};

} // namespace ui

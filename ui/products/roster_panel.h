#pragma once

#include "product/product.h"
#include "toolkit/element.h"

#include <string>

namespace ui {

/// The framed column that lists a channel's people, in its game's look. Header and list each cover a box of their own.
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
    std::string_view filter; ///< follows the title, and brings a "×" whose click goes no further
    bool focused = false;
    toolkit::Listener on_clear;

    toolkit::Element render() const;
};

} // namespace ui

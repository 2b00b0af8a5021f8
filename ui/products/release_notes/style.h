#pragma once

#include "product/product.h"
#include "toolkit/text.h"

namespace ui {

/// A game's face and colours for running text: of release notes, and of all else that a dialog says.
struct ReleaseNotesStyle {
    toolkit::Family heading_family;
    toolkit::Color text_color, heading_color, muted_color, accent_color, code_color, strong_color;
    toolkit::Color code_background, code_border, table_rule, rule_color, selection_color;

    static ReleaseNotesStyle const& of(ProductKind);
};

} // namespace ui

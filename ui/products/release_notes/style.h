#pragma once

#include "product/product.h"
#include "toolkit/text.h"

namespace ui {

/// A game's typeface and colours for all text in dialogs, not only for release notes.
struct ReleaseNotesStyle {
    toolkit::Family heading_family;
    toolkit::Color text_color, heading_color, muted_color, accent_color, code_color, strong_color;
    toolkit::Color code_background, code_border, table_rule, rule_color, selection_color;

    static ReleaseNotesStyle const& of(ProductKind);
};

} // namespace ui

#pragma once

#include "product/product.h"
#include "toolkit/element.h"

namespace ui::modal {

// `title`, `alarm_title`, `alarm_caption` and `wc3_alarm_rules` are rows that centre their content.

toolkit::Element title(ProductKind, std::string_view);
toolkit::Element alarm_title(ProductKind, std::string_view);
toolkit::Element alarm_caption(ProductKind, std::string_view);
/// A gold hairline that fades out at both ends.
toolkit::Element wc3_alarm_rules();

toolkit::Color alarm_title_color(ProductKind);

/// The cross in a panel's upper right corner. The caller gives it an id and a listener.
toolkit::Element close_glyph(ProductKind);

} // namespace ui::modal

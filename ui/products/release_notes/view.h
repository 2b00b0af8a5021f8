#pragma once

#include "product/product.h"
#include "toolkit/element.h"
#include "ui/products/release_notes/notes.h"

namespace ui {

/// The notes as a column in a game's colours, for the caller to scroll. Its text can be selected, its links clicked.
toolkit::Element release_notes_view(ReleaseNotes const&, ProductKind);

} // namespace ui

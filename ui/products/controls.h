#pragma once

#include "product/product.h"
#include "toolkit/element.h"

namespace ui {

/// The check box of the Live setting, without label or listener. `progress` is the drawn part of the tick, from 0 to 1.
toolkit::Element settings_checkbox_row(ProductKind, bool checked, float progress);

/// Gives the box around a text input the game's border, background and focus glow.
toolkit::Element input_frame(toolkit::Element container, ProductKind, bool focused);

/// The first of `alert`, `muted` and `focused` that is set decides the look.
struct PromptState {
    bool focused = false;
    bool muted = false;
    bool alert = false;
};

/// The console prompt before the Remastered composer.
toolkit::Element scr_prompt_glyph(PromptState);

} // namespace ui

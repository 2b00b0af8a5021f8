#pragma once

#include "toolkit/image.h"
#include "ui/foundation/text_input.h"
#include "ui/products/wc3/palette.h"

namespace ui::wc3 {

inline constexpr TextInputStyle composer_style{
    .placeholder_color = toolkit::rgb(0x6e5f48), .caret_color = palette::gold, .caret_width = 1};

/// The whole window: the title bar, the transcript beside the roster, and the composer with its two buttons, over a
/// background picture.
struct HallWindow {
    toolkit::Image background;
    toolkit::Element title_bar;
    toolkit::Element transcript, roster;
    toolkit::Element composer, clan_toggle, social_toggle;

    /// Covers the parent.
    toolkit::Element render() const;
};

/// A portrait in a frame of two gold lines.
toolkit::Element framed_portrait(toolkit::Image, float size);

// The caller adds the listeners of the account plaque and the composer box.

/// The signed-in account, as the title bar shows it.
struct AccountPlaque {
    /// The maximum width of the plaque. A longer name is cut off.
    static constexpr float widest = 184;

    std::string_view name, region;
    toolkit::Image portrait;
    bool connected = false;
    bool active = false; ///< the account menu is open

    toolkit::Element render() const;
};

toolkit::Element composer_box(toolkit::Element input, bool focused);

} // namespace ui::wc3

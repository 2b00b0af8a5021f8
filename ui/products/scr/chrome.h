#pragma once

#include "ui/foundation/text_input.h"
#include "ui/products/modal/textures.h"

namespace ui::scr {

/// The caret is a translucent block, so that the letter under it stays readable.
inline constexpr TextInputStyle composer_style{
    .placeholder_color = toolkit::rgb(0xb4685a), .caret_color = toolkit::rgba(0xff8a7899), .caret_width = 8};

/// The whole window: a thin header, the transcript beside the roster, a prompt below them, and the scan lines of an old
/// screen over everything.
struct ConsoleWindow {
    toolkit::Image background;
    toolkit::Element account_button, window_controls;
    toolkit::Element transcript, roster;
    toolkit::Element composer, social_toggle;

    /// Covers the parent.
    toolkit::Element render(ModalTextureCache&) const;
};

// The caller adds the listeners of the account button, the composer box and the social toggle.

toolkit::Element account_button(toolkit::Image avatar, std::string_view label, bool active);
toolkit::Element composer_box(toolkit::Element input, bool focused);
toolkit::Element social_toggle(size_t friends_online, bool open);

} // namespace ui::scr

#pragma once

#include "product/product.h"
#include "toolkit/text.h"

#include <array>

/// The pieces of the friends-and-whispers panel, which all three games share.
namespace ui::social {

struct SectionColors {
    toolkit::Color accent;
    toolkit::Color tint; ///< of a row under the pointer
    toolkit::Color rule;
};

struct BubbleColors {
    toolkit::Color ground, edge, text;
};

struct Palette {
    SectionColors whispers, friends;
    toolkit::Color text, bright_text, muted_text, placeholder_text;
    toolkit::Color on_accent; ///< for digits on `whispers.accent`, which is light in every game
    BubbleColors peer_bubble, own_bubble;
    std::array<toolkit::Color, 6> presences; ///< indexed by `PresenceStatus`
};

Palette const& palette_of(ProductKind);

/// The typeface of headers, times and counts. Names and messages use `fonts::body` in every game.
toolkit::Family label_face(ProductKind);

} // namespace ui::social

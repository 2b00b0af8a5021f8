#pragma once

#include "product/product.h"
#include "ui/products/portrait.h"
#include "ui/products/presence.h"

namespace ui::social {

/// A friend, or the peer of a conversation.
struct Person {
    std::string_view name;
    std::optional<PortraitImage> portrait;
    PresenceStatus presence = PresenceStatus::Unknown;
};

/// In the game's frame. Whoever has none that this game can show gets its default.
toolkit::Element row_portrait(std::optional<PortraitImage> const&, ProductKind);

/// It glows for those who are at their machines.
toolkit::Element presence_dot(PresenceStatus, ProductKind);

/// Takes the room that its row leaves, and is cut off beyond it.
toolkit::Element name_cell(std::string_view name, toolkit::Color);

} // namespace ui::social

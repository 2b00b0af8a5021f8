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

/// A portrait in the game's frame. The game's default replaces a missing portrait or one that the game cannot show.
toolkit::Element row_portrait(std::optional<PortraitImage> const&, ProductKind);

/// A dot in the colour of the presence. It glows unless the person is away or offline.
toolkit::Element presence_dot(PresenceStatus, ProductKind);

/// Fills the free width of its row. A longer name is cut off.
toolkit::Element name_cell(std::string_view name, toolkit::Color);

} // namespace ui::social

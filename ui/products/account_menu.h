#pragma once

#include "product/product.h"
#include "ui/products/portrait.h"

namespace ui {

/// The menu below a game's account button: the signed-in account, and buttons for the settings and the games list.
struct AccountMenu {
    ProductKind product = ProductKind::StarCraft2;
    PortraitImage avatar;
    std::string name;
    std::string presence;
    toolkit::Color presence_color;
    toolkit::Listener on_settings = [] {};
    toolkit::Listener on_games_list = [] {};

    /// The menu hides the elements behind it from the pointer.
    toolkit::Element render() const;
};

} // namespace ui

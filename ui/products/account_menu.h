#pragma once

#include "product/product.h"
#include "ui/products/portrait.h"

namespace ui {

/// The card that drops from a game's account button: who is signed in, and the ways to the settings and the games.
struct AccountMenu {
    ProductKind product = ProductKind::StarCraft2;
    PortraitImage avatar;
    std::string name;
    std::string presence;
    toolkit::Color presence_color;
    toolkit::Listener on_settings = [] {};
    toolkit::Listener on_games_list = [] {};

    /// It keeps the pointer from what lies behind it.
    toolkit::Element render() const;
};

} // namespace ui

#pragma once

#include "product/product.h"
#include "toolkit/element.h"

// Buttons have no size and no listener of their own: the caller gives them both.

namespace ui {

enum class ButtonRank : std::uint8_t { Primary, Secondary };

struct ButtonVariant {
    ButtonRank rank = ButtonRank::Primary;
    bool alarm = false;
    bool disabled = false; ///< drawn as an outline; ignores the pointer and `alarm`
};

/// The action button of every modal, in the style of a game.
toolkit::Element modal_action_button(toolkit::Id, ProductKind, std::string_view label, ButtonVariant = {});

/// The compact button of the account menu and of toasts, in the StarCraft II style whatever the game.
toolkit::Element account_menu_item(toolkit::Id, std::string_view label, ButtonRank = ButtonRank::Primary);
inline constexpr auto& toast_action_button = account_menu_item;

/// A framed label in the typeface of the game's buttons, without colours yet.
toolkit::Element button_base(toolkit::Id, ProductKind, std::string_view label);

/// Gives a `button_base` its colours at rest, under the pointer and while pressed.
toolkit::Element dress_button(toolkit::Element button, ProductKind, ButtonVariant);
/// Gives a `button_base` the colours of a button whose action is still running.
toolkit::Element dress_busy_button(toolkit::Element button, ProductKind);

constexpr toolkit::Shadow button_glow(float blur, toolkit::Color color)
{
    return {.color = color, .blur = blur};
}

} // namespace ui

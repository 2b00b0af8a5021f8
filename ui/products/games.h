#pragma once

#include "product/product.h"
#include "toolkit/color.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace ui {

enum class GameCardState : std::uint8_t { Idle, Focused, Connecting, Connected, NoAccount, Unreachable };

inline constexpr std::array all_card_states{
    GameCardState::Idle,      GameCardState::Focused,   GameCardState::Connecting,
    GameCardState::Connected, GameCardState::NoAccount, GameCardState::Unreachable,
};

/// A line of text in a colour of its own.
struct SwatchCaption {
    std::string text;
    toolkit::Color color;
};

/// The constant data of a game in the games list.
struct GameProduct {
    ProductKind kind;
    std::string_view display_name;
    std::string_view code;
    std::string_view background_art;

    // Samples, for previews and the design board only.
    std::optional<std::string_view> tag;
    std::string_view sample_account;
    std::string_view sample_region;
    std::string_view sample_latency;
    std::string_view sample_channel;
    std::string_view sample_channel_line;
    std::string_view handshake_line;
    std::string_view type_note;
    std::string_view palette_label;

    toolkit::Color panel_rgba;
    toolkit::Color status_rgba; ///< the card's picture fades into this colour behind the title
    toolkit::Color focus;
    toolkit::Color glow_rgba;
    toolkit::Color ok;
    toolkit::Color err;
    toolkit::Color warn;
    toolkit::Color text_bright;
    toolkit::Color text;
    toolkit::Color text_dim;
    toolkit::Color badge; ///< of the clan tag
    toolkit::Color edge_idle;
    toolkit::Color edge_muted;
    toolkit::Color accent;

    GameCardState resting_state;
    bool uppercase_titles;
    bool bevel_gradient; ///< the card shows painted gradients in place of `background_art`

    /// The palette in words, for the design board.
    std::array<SwatchCaption, 4> swatch_captions() const;
};

extern PerProduct<GameProduct> const GAME_PRODUCTS;

inline GameProduct const& game_product(ProductKind product)
{
    return GAME_PRODUCTS[index_of(product)];
}

/// The texts that a running session shows on its game's card.
struct GameCardTexts {
    std::optional<std::uint64_t> online_count;
    std::optional<std::string> clan_tag;
    std::optional<std::string> account_name; ///< without its number
    std::optional<std::string> channel_name;
    std::optional<std::string> stage_text; ///< without a full stop
    std::optional<std::string> stage_step;
    std::optional<std::uint32_t> region;
    GameCardState card_state = GameCardState::Idle;

    bool operator==(GameCardTexts const&) const = default;
};

/// The name of a Battle.net region, or none for an unknown id.
std::optional<std::string_view> region_name(std::optional<std::uint32_t> region);

} // namespace ui

/*
 * Holds the colours and sample texts of three games in one constant table, and turns raw values
 * into words: a game's palette into captions, and a region number into a name. Cards and previews
 * reach an entry through `game_product`, which indexes the table by the kind of game. The table is
 * a compile-time constant, so it is ready before any dynamic initialisation in the program runs.
 */
#include "ui/products/games.h"

#include <fmt/core.h>

namespace ui {

using toolkit::rgb;
using toolkit::rgba;

// Entries must stand in the order of `index_of`, because the lookup goes by position and does not
// read `kind`. The initialisers must keep the order of the struct's members, and one left out
// would silently become zero, empty or false. In the `rgba` values the last byte is the alpha:
// 0x33a8f059 is the colour 0x33a8f0 at 0x59 of 0xff, about 35%. In each entry `glow_rgba` repeats
// the digits of `focus`, so the two change together. The `extern` declaration in the header gives
// this constant external linkage, which `constexpr` alone would not.
constexpr PerProduct<GameProduct> GAME_PRODUCTS{{
    {
        .kind = ProductKind::StarCraft2,
        .display_name = display_name(ProductKind::StarCraft2),
        .code = program_code(ProductKind::StarCraft2),
        .background_art = "images/backgrounds/shakuras-nebula.png",
        .tag = "<OWLS>",
        .sample_account = "Marrow",
        .sample_region = "Americas",
        .sample_latency = "32 ms",
        .sample_channel = "Nightwatch",
        .sample_channel_line = "Nightwatch · 24 online",
        .handshake_line = "Handshake · AUTH_LOGON_CHALLENGE",
        .type_note = "type: Eurostile Extd caps · button: engraved texture",
        .palette_label = "SC2 · HEX GLASS",
        .panel_rgba = rgba(0x020810f2),
        .status_rgba = rgba(0x020810f2),
        .focus = rgb(0x33a8f0),
        .glow_rgba = rgba(0x33a8f059),
        .ok = rgb(0x47d184),
        .err = rgb(0xe8734a),
        .warn = rgb(0xe8a58a),
        .text_bright = rgb(0xe6f9ff),
        .text = rgb(0xa9b8cc),
        .text_dim = rgb(0x7d8fa8),
        .badge = rgb(0xf0aa64),
        .edge_idle = rgb(0x133e5b),
        .edge_muted = rgb(0x0d2a3f),
        .accent = rgb(0x6bc2f2),
        .resting_state = GameCardState::Connected,
        .uppercase_titles = true,
        .bevel_gradient = false,
    },
    {
        .kind = ProductKind::Remastered,
        .display_name = display_name(ProductKind::Remastered),
        .code = program_code(ProductKind::Remastered),
        .background_art = "images/backgrounds/swarm-horizon.png",
        .tag = std::nullopt,
        .sample_account = "Marrow",
        .sample_region = "U.S. East (Azeroth)",
        .sample_latency = "54 ms",
        .sample_channel = "The Void",
        .sample_channel_line = "The Void · 37 online",
        .handshake_line = "Logon · SID_AUTH_INFO",
        .type_note = "type: mono caps · button: carved console bevel",
        .palette_label = "SC:R · TERRAN CONSOLE",
        .panel_rgba = rgba(0x040806f2),
        .status_rgba = rgba(0x040806f2),
        .focus = rgb(0x4ae08a),
        .glow_rgba = rgba(0x4ae08a59),
        .ok = rgb(0x4ae08a),
        .err = rgb(0xe8734a),
        .warn = rgb(0xe8a58a),
        .text_bright = rgb(0xa8f0c0),
        .text = rgb(0x8fc9a4),
        .text_dim = rgb(0x5e8a6e),
        .badge = rgb(0xd8e09a),
        .edge_idle = rgb(0x2e4636),
        .edge_muted = rgb(0x1f2f24),
        .accent = rgb(0x5fd8a8),
        .resting_state = GameCardState::Idle,
        .uppercase_titles = true,
        .bevel_gradient = false,
    },
    {
        .kind = ProductKind::Warcraft3,
        .display_name = display_name(ProductKind::Warcraft3),
        .code = program_code(ProductKind::Warcraft3),
        .background_art = "images/backgrounds/wc3-orc-standard.png",
        .tag = "<OWLS>",
        .sample_account = "Marrow",
        .sample_region = "Northrend",
        .sample_latency = "41 ms",
        .sample_channel = "Clan Nightwatch",
        .sample_channel_line = "Clan Nightwatch · 12 online",
        .handshake_line = "Realm · VorazaZovi bootstrap",
        .type_note = "type: small-caps serif · button: stone bevel gradient",
        .palette_label = "WC3:R · Stone & Gold",
        .panel_rgba = rgba(0x16100af2),
        .status_rgba = rgba(0x0d0906f2),
        .focus = rgb(0xe8c874),
        .glow_rgba = rgba(0xe8c87459),
        .ok = rgb(0x7cc46a),
        .err = rgb(0xe07a4a),
        .warn = rgb(0xf0b394),
        .text_bright = rgb(0xf2e8d0),
        .text = rgb(0xe8dcc0),
        .text_dim = rgb(0x9c8a6e),
        .badge = rgb(0xe8c874),
        .edge_idle = rgb(0x4a3a22),
        .edge_muted = rgb(0x322717),
        .accent = rgb(0xe8c874),
        .resting_state = GameCardState::Idle,
        .uppercase_titles = false,
        .bevel_gradient = true,
    },
}};

// Each caption owns its string, built anew on every call, and takes the game's own `text_dim` as
// its colour.
std::array<SwatchCaption, 4> GameProduct::swatch_captions() const
{
    // The shift drops the alpha byte, so a stored 0x33a8f0ff prints as 33a8f0. Padding to six
    // digits keeps leading zeros, without which a colour with little red, such as 0x0d2a3f, would
    // lose a digit.
    auto const hex = [](toolkit::Color color) { return fmt::format("{:06x}", color.rgba >> 8); };
    return {{
        {fmt::format("focus {} · ok {} · err {}", hex(focus), hex(ok), hex(err)), text_dim},
        {fmt::format("text {} / {} / {}", hex(text_bright), hex(text), hex(text_dim)), text_dim},
        {std::string(type_note), text_dim},
        {fmt::format("handshake line: {}", handshake_line), text_dim},
    }};
}

// The names are literals, so the returned view stays valid for the whole run of the program.
std::optional<std::string_view> region_name(std::optional<std::uint32_t> region)
{
    // A missing region becomes 0, which has no case below, so it ends in the default branch
    // together with unknown ids.
    switch (region.value_or(0)) {
    case 1: return "Americas";
    case 2: return "Europe";
    case 3: return "Korea";
    case 5: return "China";
    // Also taken for 4, which lies between the known ids. The caller has to choose what to show
    // when there is no name.
    default: return std::nullopt;
    }
}

} // namespace ui

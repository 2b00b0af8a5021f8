#include "ui/products/social/palette.h"

#include "ui/foundation/fonts.h"

namespace ui::social {

using namespace toolkit;

namespace {

constexpr Palette starcraft2{
    .whispers = {.accent = rgb(0xc084e8), .tint = rgba(0x50287833), .rule = rgba(0x783ca066)},
    .friends = {.accent = rgb(0x6bc2f2), .tint = rgba(0x12315e59), .rule = rgba(0x133e5bb3)},
    .text = rgb(0xd6e0f0),
    .bright_text = rgb(0xe6f9ff),
    .muted_text = rgb(0x7d8fa8),
    .placeholder_text = rgb(0x4a5a70),
    .on_accent = rgb(0x1a0b26),
    .peer_bubble = {.ground = rgba(0x5028784d), .edge = rgba(0xc084e859), .text = rgb(0xe8ddf2)},
    .own_bubble = {.ground = rgba(0x12315e8c), .edge = rgba(0x33a8f059), .text = rgb(0xe6f9ff)},
    .presences = {rgb(0x47d184), rgb(0xd6b95a), rgb(0xe33d45), rgb(0x4a9de0), rgb(0x5b6b80), rgb(0x5b6b80)},
};

constexpr Palette remastered{
    .whispers = {.accent = rgb(0xe8a838), .tint = rgba(0x4a2d1033), .rule = rgba(0xe8a83866)},
    .friends = {.accent = rgb(0xff8a78), .tint = rgba(0x40120e4d), .rule = rgba(0xc93a2c80)},
    .text = rgb(0xffd0c8),
    .bright_text = rgb(0xffe8e2),
    .muted_text = rgb(0x8a5a50),
    .placeholder_text = rgb(0x8a4a3e),
    .on_accent = rgb(0x1f1204),
    .peer_bubble = {.ground = rgba(0x4a20183d), .edge = rgba(0xc93a2c66), .text = rgb(0xf0d8d0)},
    .own_bubble = {.ground = rgba(0x3812105c), .edge = rgba(0xff8a7866), .text = rgb(0xffe8e2)},
    .presences = {rgb(0xff8a78), rgb(0xd0a94f), rgb(0xe35f4e), rgb(0x5fd8dd), rgb(0x8a5a50), rgb(0x8a5a50)},
};

constexpr Palette warcraft3{
    .whispers = {.accent = rgb(0xffd0b0), .tint = rgba(0x5a281433), .rule = rgba(0xc88a6a66)},
    .friends = {.accent = rgb(0xe8c874), .tint = rgba(0x5e4a264d), .rule = rgba(0x5e4a2680)},
    .text = rgb(0xf2e8d0),
    .bright_text = rgb(0xffe9a8),
    .muted_text = rgb(0x9c8a6e),
    .placeholder_text = rgb(0x6e5f48),
    .on_accent = rgb(0x2a1408),
    .peer_bubble = {.ground = rgba(0x4a20164d), .edge = rgba(0xc88a6a66), .text = rgb(0xf2e8d0)},
    .own_bubble = {.ground = rgba(0x4a381f73), .edge = rgba(0xe8c87466), .text = rgb(0xf2e8d0)},
    .presences = {rgb(0x7cc46a), rgb(0xc8b088), rgb(0xffd0b0), rgb(0x7cc46a), rgb(0x54462e), rgb(0x54462e)},
};

constexpr PerProduct<Palette> palettes{starcraft2, remastered, warcraft3};

} // namespace

Palette const& palette_of(ProductKind product)
{
    return palettes[index_of(product)];
}

Family label_face(ProductKind product)
{
    return product == ProductKind::Warcraft3 ? fonts::body : fonts::eurostile;
}

} // namespace ui::social

#include "ui/products/release_notes/style.h"

#include "ui/foundation/fonts.h"
#include "ui/foundation/selectable_text.h"

namespace ui {

using namespace toolkit;

namespace {

PerProduct<ReleaseNotesStyle> const styles{{
    {
        .heading_family = fonts::eurostile,
        .text_color = rgb(0xdbe7f7),
        .heading_color = rgb(0x62c9ff),
        .muted_color = rgb(0x9fb5cf),
        .accent_color = rgb(0x3eb8ff),
        .code_color = rgb(0x8edaff),
        .strong_color = rgb(0xf2f7ff),
        .code_background = rgba(0x06111bd9),
        .code_border = rgba(0x144f78d9),
        .table_rule = rgba(0x144f78a8),
        .rule_color = rgba(0x3eb8ff66),
        .selection_color = text_selection_color,
    },
    {
        .heading_family = fonts::eurostile,
        .text_color = rgb(0xf0e6da),
        .heading_color = rgb(0xff8a78),
        .muted_color = rgb(0xb88a7c),
        .accent_color = rgb(0xff8a78),
        .code_color = rgb(0xffd0c8),
        .strong_color = rgb(0xfff4ea),
        .code_background = rgba(0x1a0806d9),
        .code_border = rgba(0xc93a2c80),
        .table_rule = rgba(0xc93a2c59),
        .rule_color = rgba(0xff8a7866),
        .selection_color = rgba(0xff8a7859),
    },
    {
        .heading_family = fonts::friz_quadrata,
        .text_color = rgb(0xf2e8d0),
        .heading_color = rgb(0xe8c874),
        .muted_color = rgb(0x9c8a6e),
        .accent_color = rgb(0xffe9a8),
        .code_color = rgb(0xc8b088),
        .strong_color = rgb(0xfff6e6),
        .code_background = rgba(0x1a1208d9),
        .code_border = rgba(0x5e4a26d9),
        .table_rule = rgba(0x5e4a26a8),
        .rule_color = rgba(0xe8c87466),
        .selection_color = rgba(0xe8c87459),
    },
}};

} // namespace

ReleaseNotesStyle const& ReleaseNotesStyle::of(ProductKind product)
{
    return styles[index_of(product)];
}

} // namespace ui

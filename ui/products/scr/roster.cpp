#include "ui/products/scr/roster.h"

#include "ui/foundation/fonts.h"
#include "ui/products/member_row.h"
#include "ui/products/portrait.h"
#include "ui/products/scr/palette.h"

#include <fmt/core.h>

namespace ui::scr {

using namespace toolkit;

namespace {

constexpr Color on_red = rgb(0x140505);

MemberRowLook const look{
    .id = "scr-roster-member",
    .height = roster_row_height,
    .side_padding = 14,
    .gap = 10,
    .dot_size = 9,
    .selected_ground = palette::selection,
    .selected_edge = palette::red.with_alpha(0.88f),
    .hovered_ground = rgba(0x3d120e73),
    .name = palette::text_bright,
    .heading = palette::text_dim,
    .detail_font = fonts::eurostile,
    .detail_size = 10.5f,
    .heading_size = 9,
    .dimmed_hovered_opacity = 0.8f,
    .glow_alpha = 0.8f,
};

constexpr PlainFrame frame{28, 24, palette::red.with_alpha(0.5f), palette::ground};

struct StatusLook {
    std::string_view word;
    Color color;
};

/// Indexed by `ScrMemberStatus`.
constexpr StatusLook statuses[] = {
    {"Online", palette::accent},       {"Away", palette::amber},           {"Busy", palette::ember},
    {"In game", palette::text_bright}, {"In lobby", palette::accent_soft},
};

Element operator_mark()
{
    auto const mark = div().fixed().pad_x(3).bg(palette::red).color(on_red);
    return mark.font(fonts::eurostile).weight(fonts::bold).font_size(9).child("OP");
}

} // namespace

std::string_view status_word(ScrMemberStatus status)
{
    return statuses[static_cast<size_t>(status)].word;
}

Color status_color(ScrMemberStatus status)
{
    return statuses[static_cast<size_t>(status)].color;
}

Element roster_row(ScrRosterRowModel const& member, bool selected, Listener on_click)
{
    using enum ScrMemberStatus;
    MemberRow const row{
        .member_id = member.id,
        .portrait = frame.around(image(member.avatar, Fit::Cover)),
        .name = member.name,
        .detail = member.status == Online ? "" : status_word(member.status),
        .detail_color = status_color(member.status),
        .badge = member.is_operator ? operator_mark() : Element{},
        .dot_color = status_color(member.status),
        .glowing = member.status == Online,
        .dimmed = member.status == Away || member.status == Busy,
        .selected = selected,
        .on_click = on_click,
    };
    return row.render(look);
}

Element header_row(size_t count)
{
    return heading_row(look, fmt::format("/// EVERYONE — {}", count));
}

} // namespace ui::scr

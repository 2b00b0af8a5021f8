/*
 * Turns a roster model into the shared `MemberRow` and draws it with one constant `look`: this
 * code decides the words, colours and flags, and the shared row does the layout. The status picks
 * a word and a colour from `statuses`, and `clan_and_status` joins the word with the clan tag for
 * the detail text. `header_row` uses the same `look`.
 */
#include "ui/products/wc3/roster.h"

#include "ui/foundation/fonts.h"
#include "ui/products/member_row.h"
#include "ui/products/portrait.h"
#include "ui/products/wc3/palette.h"

#include <fmt/core.h>

namespace ui::wc3 {

using namespace toolkit;

namespace {

MemberRowLook const look{
    .id = "wc3-roster-member",
    .height = roster_row_height,
    .side_padding = 12,
    .gap = 9,
    .dot_size = 8,
    .selected_ground = rgba(0x3a2d18eb),
    .selected_edge = palette::gold.with_alpha(0.85f),
    .hovered_ground = palette::edge.with_alpha(0.45f),
    .name = palette::text,
    .heading = palette::text_aside,
    .detail_font = fonts::body,
    .detail_size = 10,
    .heading_size = 9.5f,
    .dimmed_hovered_opacity = 0.82f,
    .glow_alpha = 0.72f,
};

constexpr PlainFrame frame{30, 28, palette::edge_lit, palette::ground};

struct StatusLook {
    std::string_view word;
    Color color;
};

/// Indexed by `Wc3MemberStatus`.
constexpr StatusLook statuses[] = {
    {"Offline", rgb(0x54462e)},
    {"", palette::green},
    {"Away", palette::text_quiet},
    {"Busy", palette::warning},
};

std::string clan_and_status(std::optional<std::string_view> clan_tag, std::string_view word)
{
    // The tag "ABC" and the word "Away" give "[ABC] · Away". An online member has an empty word,
    // which gives "[ABC]", or an empty string without a tag.
    if (!clan_tag)
        return std::string(word);
    return word.empty() ? fmt::format("[{}]", *clan_tag) : fmt::format("[{}] · {}", *clan_tag, word);
}

} // namespace

Element roster_row(Wc3RosterRowModel const& member, bool selected, Listener on_click)
{
    // The enum value is the index: `Away` is 2 and picks the third entry. A new status needs an
    // entry at the same place in the table, or this reads past its end.
    auto const [word, color] = statuses[static_cast<size_t>(member.status)];
    bool const online = member.status == Wc3MemberStatus::Online;
    auto const detail = clan_and_status(member.clan_tag, word);
    // Away and busy members are dimmed like offline ones. The dot has the status colour in any
    // case, the detail only when there is no clan tag.
    MemberRow const row{
        .member_id = member.id,
        .portrait = frame.around(image(member.portrait, Fit::Cover)),
        .name = member.display_name,
        .detail = detail,
        .detail_color = member.clan_tag ? palette::text_quiet : color,
        .dot_color = color,
        .glowing = online,
        .dimmed = !online,
        .selected = selected,
        .on_click = on_click,
    };
    return row.render(look);
}

Element header_row(size_t count)
{
    return heading_row(look, fmt::format("EVERYONE — {}", count));
}

} // namespace ui::wc3

/*
 * Builds the rows of a roster from a shared look and the data of one member. A row has two layers,
 * a highlight plate behind and the content in front, so that the ground and the dimming can change
 * separately. Reactions to the pointer are added only when there is a click listener.
 */
#include "ui/products/member_row.h"

#include "ui/foundation/fonts.h"

namespace ui {

using namespace toolkit;

namespace {

constexpr float dimmed_opacity = 0.55f;

// Absolute placement keeps the plate out of the layout, so it never shifts the content.
Element plate()
{
    return div().absolute().left(4).right(4).top(1).bottom(1);
}

Element name_and_detail(MemberRowLook const& look, MemberRow const& row)
{
    // A minimum width of 0 lets the column become narrower than its text, so a long name is cut
    // and the badge and dot keep their room.
    auto const column = div().col().flex1().min_w(0).clip().ellipsis();
    auto const line = div().row().items(Align::Center).gap(4).font(fonts::body).font_size(12.5f).line_height(16);
    column.child(line.child(row.clan_tag).child(text(row.name).min_w(0).color(look.name)));
    if (row.detail.empty())
        return column;
    // Some status colours are too dark to read in a dimmed row.
    auto const color = row.dimmed ? mix(row.detail_color, look.name, 0.4f) : row.detail_color;
    return column.child(
        text(row.detail).font(look.detail_font).font_size(look.detail_size).line_height(13).color(color));
}

Element status_dot(MemberRowLook const& look, MemberRow const& row)
{
    auto const dot = div().size(look.dot_size, look.dot_size).fixed().radius(look.dot_size / 2).bg(row.dot_color);
    return row.glowing ? dot.shadow({.color = row.dot_color.with_alpha(look.glow_alpha), .blur = 5}) : dot;
}

} // namespace

Element MemberRow::render(MemberRowLook const& look) const
{
    auto const content = div().full().row().items(Align::Center).gap(look.gap).pad_x(look.side_padding);
    content.children({portrait, name_and_detail(look, *this), badge, status_dot(look, *this)});
    // Applied to the content alone, so the highlight of a selected row keeps its full strength.
    if (dimmed)
        content.opacity(dimmed_opacity);
    auto const highlight = selected ? plate().bg(look.selected_ground).border(1, look.selected_edge) : plate();
    auto const row = div().size(pct(100), look.height).fixed().child(highlight).child(content);
    if (!on_click)
        return row;

    // The look's id is part of the key, so one member can appear under two looks with different
    // ids without a clash.
    Id const id{look.id, member_id};
    // The plate is already a child of `row`, and this change still reaches it because elements act
    // as shared handles. A selected row keeps its own ground under the pointer.
    if (!selected)
        highlight.group_hover(id, [ground = look.hovered_ground](Refinement lit) { lit.bg(ground); });
    // Tied to the group, so the content brightens wherever the pointer is on the row.
    if (dimmed)
        content.group_hover(id, [opacity = look.dimmed_hovered_opacity](Refinement lit) { lit.opacity(opacity); });
    return row.id(id).group(id).cursor(Cursor::Hand).on_click(on_click);
}

Element heading_row(MemberRowLook const& look, std::string_view words)
{
    auto const line = div().h(22).row().items(Align::Center).pad_x(look.side_padding);
    line.font(look.detail_font).font_size(look.heading_size).weight(fonts::bold).color(look.heading);
    return div().full().col().justify(Justify::End).child(line.child(words));
}

} // namespace ui

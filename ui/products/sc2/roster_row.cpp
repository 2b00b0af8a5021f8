/*
 * Draws the roster's people and section headings directly from elements. A row is a box of fixed
 * height with an optional highlight behind its content. `RosterRow::render` adds an id, hover
 * effects, a tooltip and a click to it, while `render_row_body` uses the same parts without any of
 * these. Both get their text and dot from `row_content`, so a change there shows in both.
 */
#include "ui/products/sc2/roster_row.h"

#include "ui/foundation/fonts.h"
#include "ui/products/portrait.h"
#include "ui/products/sc2/palette.h"
#include "ui/products/sc2/tooltips.h"

#include <fmt/core.h>

namespace ui::sc2 {

using namespace toolkit;

namespace {

constexpr float side_padding = 14;
constexpr float dimmed_opacity = 0.55f, dimmed_hovered_opacity = 0.8f;
constexpr float dot_size = 9;
constexpr Color other_clan_color = rgb(0xc9a86a);
constexpr Color presence_line_color = rgb(0x8fb2d9);

// Ground and edge carry their own alpha in the last byte, so the list shows through a selected row
// a little.
struct Highlight {
    Color ground, edge;
};

/// By `RelationRank`.
constexpr Highlight selection_highlights[] = {
    {rgba(0x3b2410eb), rgba(0xd68b43e0)},
    {rgba(0x28163ceb), rgba(0x993ddbd9)},
    {rgba(0x12315ef5), rgba(0x003d9be6)},
};

struct Section {
    std::string_view title;
    Color color;
};

/// By `RosterGroup`.
constexpr Section sections[] = {
    {"CLAN", palette::clan},
    {"PARTY", palette::pink},
    {"FRIENDS", palette::accent_light},
    {"EVERYONE", palette::text_dim},
};

Element row_box()
{
    return div().size(pct(100), roster_row_height).fixed();
}

Element highlight_box()
{
    // Being absolute, the highlight takes no room from the content. It leaves 1 free above and
    // below, so in a row of 40 it is 38 high.
    return div().absolute().left(4).right(4).top(1).bottom(1);
}

Element selection_highlight(RelationRank rank)
{
    // The index is not checked: the table must follow the order of `RelationRank`.
    auto const [ground, edge] = selection_highlights[static_cast<size_t>(rank)];
    return highlight_box().bg(ground).border(1, edge);
}

Element name_line(Sc2RosterEntry const& person)
{
    // This line of 16 and the presence line of 13 make 29, which fits into the row's 40.
    auto const line = div().row().items(Align::Center).gap(4).font(fonts::body).font_size(12.5f).line_height(16);
    if (person.clan_tag)
        line.child(
            text("<" + *person.clan_tag + ">").fixed().color(person.same_clan ? palette::clan : other_clan_color));
    return line.child(text(bare_name(person)).color(palette::text));
}

Element name_and_presence(Sc2RosterEntry const& person)
{
    // `min_w(0)` lets the column shrink below the width of a long name, which is then cut instead
    // of pushing the dot out of the row.
    auto const column = div().col().flex1().min_w(0).clip().nowrap().child(name_line(person));
    if (person.presence == PresenceStatus::Busy || person.presence == PresenceStatus::InGame) {
        auto const word = text(presence_word(person.presence));
        column.child(word.font(fonts::eurostile).font_size(10.5f).line_height(13).color(presence_line_color));
    }
    return column;
}

Element row_content(Sc2RosterEntry const& person)
{
    auto const content = div().full().row().items(Align::Center).gap(10).pad_x(side_padding);
    // Fades the content only; the highlight is a separate element and keeps its full strength.
    if (is_dimmed(person.presence))
        content.opacity(dimmed_opacity);
    return content.child(framed_portrait(person.portrait, 28, 24))
        .child(name_and_presence(person))
        .child(presence_dot(person.presence));
}

} // namespace

Element presence_dot(PresenceStatus presence)
{
    auto const color = presence_color(presence);
    // A radius of half the size turns the square into a circle.
    auto const dot = div().size(dot_size, dot_size).fixed().radius(dot_size / 2).bg(color);
    if (!is_dimmed(presence))
        dot.shadow({.color = color.with_alpha(0.8f), .blur = 5});
    return dot;
}

Element RosterRow::render() const
{
    // Serves as id and as hover group, so entries in one list need different `member_id`s.
    Id const id{"roster-user", entry.member_id};
    auto const light_up = [](Refinement look) { look.bg(palette::hovered_ground); };
    // A selected row keeps its selection colours under the pointer. The others light up wherever
    // the row is hovered, because the highlight listens to the group.
    auto const highlight =
        selected ? selection_highlight(entry.relation_rank) : highlight_box().group_hover(id, light_up);
    auto const content = row_content(entry);
    if (is_dimmed(entry.presence))
        content.group_hover(id, [](Refinement look) { look.opacity(dimmed_hovered_opacity); });

    auto const row = row_box().id(id).group(id).cursor(Cursor::Hand).on_click(on_click);
    // The order matters: the highlight has to come before the content to lie behind it.
    return with_person_tooltip(row, entry, channel).child(highlight).child(content);
}

Element render_row_body(Sc2RosterEntry const& person, bool selected)
{
    auto const row = row_box();
    if (selected)
        row.child(selection_highlight(person.relation_rank));
    return row.child(row_content(person));
}

Element render_section_header(RosterGroup group, size_t count)
{
    auto const [title, color] = sections[static_cast<size_t>(group)];
    auto const line = div().h(22).row().items(Align::Center).pad_x(side_padding);
    line.font(fonts::eurostile).font_size(9.5f).weight(fonts::bold).color(color);
    // The heading's line is 22 high; any further height of the parent stays empty above it.
    return div().full().col().justify(Justify::End).child(line.child(fmt::format("{} — {}", title, count)));
}

} // namespace ui::sc2

/*
 * Translates roster entries into the models of the shared member row, which does the layout.
 * `roster_row` fills a `MemberRow` with the person's data and `header_row` formats a section's
 * title; both take their measures and colours from `look_of`. There the relation decides the
 * colours of a selected row, and the group decides the colour of the heading.
 */
#include "ui/products/sc2/roster.h"

#include "ui/foundation/fonts.h"
#include "ui/products/member_row.h"
#include "ui/products/portrait.h"
#include "ui/products/sc2/palette.h"
#include "ui/products/sc2/tooltips.h"

#include <fmt/core.h>

namespace ui::sc2 {

using namespace toolkit;

namespace {

constexpr Color other_clan_color = rgb(0xc9a86a);
constexpr Color presence_word_color = rgb(0x8fb2d9);

// The last byte of each value in the table below is the alpha: 0xeb is 235 of 255, or about 0.92.
struct Highlight {
    Color ground, edge;
};

/// Indexed by `RelationRank`.
constexpr Highlight selection_highlights[] = {
    {rgba(0x3b2410eb), rgba(0xd68b43e0)},
    {rgba(0x28163ceb), rgba(0x993ddbd9)},
    {rgba(0x12315ef5), rgba(0x003d9be6)},
};

struct Section {
    std::string_view title;
    Color color;
};

/// Indexed by `RosterGroup`.
constexpr Section sections[] = {
    {"CLAN", palette::clan},
    {"PARTY", palette::pink},
    {"FRIENDS", palette::accent_light},
    {"EVERYONE", palette::text_dim},
};

MemberRowLook look_of(RelationRank rank, RosterGroup group)
{
    // The enum's value is the index, unchecked, so both tables need one entry per enumerator in
    // the order of the declaration.
    auto const [ground, edge] = selection_highlights[static_cast<size_t>(rank)];
    return {
        .id = "roster-user",
        .height = roster_row_height,
        .side_padding = 14,
        .gap = 10,
        .dot_size = 9,
        .selected_ground = ground,
        .selected_edge = edge,
        .hovered_ground = palette::hovered_ground,
        .name = palette::text,
        .heading = sections[static_cast<size_t>(group)].color,
        .detail_font = fonts::eurostile,
        .detail_size = 10.5f,
        .heading_size = 9.5f,
        .dimmed_hovered_opacity = 0.8f,
        .glow_alpha = 0.8f,
    };
}

// The tag is an element of its own so that it can have its own colour. `roster_row` passes the
// name through `bare_name`, or the tag would appear twice.
Element clan_tag_of(Sc2RosterEntry const& person)
{
    if (!person.clan_tag)
        return {};
    return text("<" + *person.clan_tag + ">").fixed().color(person.same_clan ? palette::clan : other_clan_color);
}

} // namespace

Element roster_row(Sc2RosterEntry const& person, std::string_view channel, bool selected, Listener on_click)
{
    using enum PresenceStatus;
    // Only these two states are put into words; for the others the detail stays empty and the
    // dot's colour has to do.
    bool const says_presence = person.presence == Busy || person.presence == InGame;
    MemberRow const model{
        .member_id = person.member_id,
        .portrait = framed_portrait(person.portrait, 28, 24),
        .clan_tag = clan_tag_of(person),
        .name = bare_name(person),
        .detail = says_presence ? presence_word(person.presence) : "",
        .detail_color = presence_word_color,
        .dot_color = presence_color(person.presence),
        .glowing = !is_dimmed(person.presence),
        .dimmed = is_dimmed(person.presence),
        .selected = selected,
        .on_click = on_click,
    };
    auto const row = model.render(look_of(person.relation_rank, person.group));
    // The tooltip depends on the listener too, so a row without one does not react to hovering.
    return on_click ? with_person_tooltip(row, person, channel) : row;
}

Element header_row(RosterGroup group, size_t count)
{
    auto const title = sections[static_cast<size_t>(group)].title;
    // A heading belongs to no person; the rank only affects selection colours, so `Other` merely
    // fills the parameter.
    return heading_row(look_of(RelationRank::Other, group), fmt::format("{} — {}", title, count));
}

} // namespace ui::sc2

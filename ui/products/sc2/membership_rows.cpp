/*
 * Draws the lines that tell who joined or left a channel. `MembershipRow::render` chooses between
 * faded leavers, a portrait stack and a row of chips, while `DigestRow::render` shows two counts
 * above a panel with two paged lists. Joiners in either row get their tooltip and click through
 * `as_joiner`, which reports the index within the span it was given. Nothing here remembers
 * whether a row is open: `expanded`, `expansion` and the scroll handles come from the caller, and
 * a toggle only calls `on_toggle`.
 */
#include "ui/products/sc2/membership_rows.h"

#include "ui/foundation/fonts.h"
#include "ui/patterns/transcript.h"
#include "ui/products/portrait.h"
#include "ui/products/sc2/chat_text.h"
#include "ui/products/sc2/palette.h"
#include "ui/products/sc2/tooltips.h"
#include "ui/products/sc2/transcript_rows.h"

#include <fmt/core.h>

namespace ui::sc2 {

using namespace toolkit;

namespace {

using People = std::span<Sc2RosterEntry const>;

constexpr float header_line_height = 20, chip_height = 24;
constexpr float portrait_overlap = 5;

constexpr size_t digest_portraits = 3;
// Counts both directions together: 12 joined and 8 left still show portraits, 12 and 9 do not.
constexpr size_t most_people_with_portraits = 20;
constexpr size_t names_per_page = 5;
constexpr float name_height = 22;
// Five names of 22 make 110. Scrolling by this much starts on a whole name only while
// `digest_item` keeps exactly `name_height`.
constexpr float page_height = names_per_page * name_height;

struct ChipLook {
    Color ground, hovered_ground, edge, name;
};

// Both grounds are equal, so a clanmate's chip answers the pointer with its edge alone.
constexpr ChipLook clanmate_chip{palette::clan_ground.with_alpha(0.55f), palette::clan_ground.with_alpha(0.55f),
                                 palette::clan_edge.with_alpha(0.5f), palette::clan};
constexpr ChipLook plain_chip{palette::selected_ground.with_alpha(0.5f), palette::selected_ground.with_alpha(0.75f),
                              palette::accent.with_alpha(0.35f), palette::text};

Element name_label(std::string_view name, Color color)
{
    return text(name).font(fonts::body).color(color);
}

Element header_line()
{
    return div().row().wrap().items(Align::Center).gap(8);
}

Element row_with_timestamp(std::optional<std::string_view> time, Element header)
{
    // Builder calls change the element even through a const handle, so their results can be
    // dropped. Items sit at the top, which keeps the time beside the first line when the header
    // wraps.
    auto const row = div().w(pct(100)).row().items(Align::Start).line_height(header_line_height);
    if (time)
        row.child(time_cell(*time));
    return row.child(header.flex1().min_w(0));
}

Element notice_box(MembershipNotice const& notice)
{
    return div().id(notice.id).col().font(fonts::eurostile).font_size(13).nowrap();
}

Element stacked_portraits(People people)
{
    // The padding on the left makes up for the first portrait's negative margin, which would
    // otherwise pull it 5 out of the stack.
    auto const stack = div().row().fixed().margin_right(2).pad(0, 0, 0, portrait_overlap);
    for (auto const& person : people) {
        auto const frame = div().fixed().margin_left(-portrait_overlap).border(1, palette::accent.with_alpha(0.4f));
        stack.child(frame.child(small_portrait(person.portrait, 18)));
    }
    return stack;
}

Element text_button(Id id, std::string_view label, Listener on_click)
{
    auto const button = text(label).id(id).fixed().color(palette::accent_light).cursor(Cursor::Hand);
    button.occlude(Occlusion::AllButWheel);
    return button.hover([](Refinement look) { look.color(palette::text_bright); }).on_click(on_click);
}

Element toggle_button(MembershipNotice const& notice, bool expanded)
{
    return notice.on_toggle ? text_button("toggle", expanded ? "HIDE" : "SHOW", notice.on_toggle) : Element{};
}

/// Adds a tooltip to the entry of a person who joined. The entry is clickable if the notice has `on_member_click`.
Element as_joiner(Element chip, MembershipNotice const& notice, People people, size_t position,
                  Fn<void(Refinement)> hovered)
{
    // `position` must be a valid index of `people`; it also tells the ids of the joiners apart.
    with_person_tooltip(chip.id({"joined", position}), people[position], notice.channel);
    if (auto const on_click = notice.on_member_click)
        chip.occlude(Occlusion::AllButWheel).cursor(Cursor::Hand).hover(hovered).on_click([on_click, position] {
            on_click(position);
        });
    return chip;
}

Element member_chip(MembershipRow const& row, size_t position)
{
    auto const& person = row.members[position];
    auto const colors = person.relation_rank == RelationRank::Clanmate ? clanmate_chip : plain_chip;
    auto const chip = div().row().fixed().items(Align::Center).gap(6).h(chip_height).pad(0, 9, 0, 4);
    chip.bg(colors.ground).border(1, colors.edge);
    chip.child(small_portrait(person.portrait, 18)).child(name_label(person.name, colors.name));
    return as_joiner(chip, row.notice, row.members, position, [colors](Refinement look) {
        look.bg(colors.hovered_ground).border_color(colors.edge.with_alpha(1));
    });
}

Element leavers(MembershipRow const& row)
{
    return header_line()
        .opacity(0.65f)
        .child(name_label(lead_name(row.members), palette::text_soft))
        .child(text(membership_phrase(row.members.size(), true)).color(palette::text_dim));
}

Element stacked_joiners(MembershipRow const& row)
{
    return header_line()
        .child(stacked_portraits(row.members))
        .child(name_label(lead_name(row.members), palette::text))
        .child(text(membership_phrase(row.members.size(), false)).color(palette::green))
        .child(toggle_button(row.notice, false));
}

Element joiner_chips(MembershipRow const& row)
{
    auto const line = header_line();
    for (size_t position = 0; position < row.members.size(); ++position)
        line.child(member_chip(row, position));
    line.child(text("joined").color(palette::green));
    // A lone joiner is drawn as a chip in either state, so there would be nothing to hide.
    if (row.members.size() > 1)
        line.child(toggle_button(row.notice, true));
    return line;
}

Element digest_header(DigestRow const& digest)
{
    // Any height counts as expanded, so while the panel opens or closes the label stays "HIDE" and
    // the portraits stay away.
    bool const expanded = digest.expansion > 0;
    auto const line = header_line().opacity(0.75f);
    if (!expanded && !digest.joined.empty() && digest.joined.size() + digest.left.size() <= most_people_with_portraits)
        line.child(stacked_portraits(digest.joined.first(std::min(digest.joined.size(), digest_portraits))));

    auto const counts = div().row().items(Align::Center).gap(4);
    counts.child(text(fmt::format("{} joined", digest.joined.size())).color(palette::green))
        .child(text("·").color(palette::text_soft))
        .child(text(fmt::format("{} left", digest.left.size())).color(palette::text_dim));
    return line.child(counts).child(toggle_button(digest.notice, expanded));
}

Element digest_item()
{
    // `fixed` stops the column from squeezing its items into one page: they keep 22 each and
    // overflow, which gives the list something to scroll.
    return div().h(name_height).row().fixed().items(Align::Center).gap(6).clip();
}

/// Scrolls to the next page, or from the last page back to the first.
void turn_page(ScrollState& list)
{
    // Offsets go below zero as the list moves down. Twelve names take 264, so the stops are 0,
    // -110 and -154, where the request for -220 is held at the last full page.
    list.set_y(list.at_end() ? 0 : list.y - page_height);
}

Element member_column(Id id, std::vector<Element> const& items, Scroll const& scroll)
{
    auto const column = div().id(id).flex1().min_w(0).col();
    column.child(div().id("list").h(page_height).fixed().col().scroll(scroll).children(items));
    if (items.size() > names_per_page) {
        // Counts the names beyond one page, not those still below: with 12 names it reads "+ 7
        // more" on the last page too.
        auto const label = fmt::format("+ {} more", items.size() - names_per_page);
        // The copied handle refers to the caller's scroll state, so it must be set whenever there
        // is more than one page.
        column.child(text_button("more", label, [scroll] { turn_page(*scroll); }).pad(2, 0, 0, 0));
    }
    return column;
}

Element joined_column(DigestRow const& digest)
{
    std::vector<Element> items;
    for (auto const& person : digest.joined) {
        auto const item =
            digest_item().child(small_portrait(person.portrait, 15)).child(name_label(person.name, palette::text));
        // Before the push, the number of items equals this person's index in `joined`.
        items.push_back(as_joiner(item, digest.notice, digest.joined, items.size(),
                                  [](Refinement look) { look.bg(palette::hovered_ground); }));
    }
    return member_column("joined-column", items, digest.joined_scroll);
}

Element left_column(DigestRow const& digest)
{
    std::vector<Element> items;
    for (auto const& person : digest.left)
        items.push_back(digest_item().child(name_label(person.name, palette::text_soft)));
    return member_column("left-column", items, digest.left_scroll).opacity(0.7f);
}

Element digest_panel(DigestRow const& digest)
{
    bool const has_more_line = std::max(digest.joined.size(), digest.left.size()) > names_per_page;
    float const height = has_more_line ? page_height + name_height : page_height;
    // The height is computed, not measured, so that it can grow with `expansion`: 132 with a
    // "more" line, hence 66 at one half. `clip` hides what does not fit yet.
    auto const panel = div().id("digest-panel").h(height * digest.expansion).clip().opacity(digest.expansion);
    if (digest.notice.time)
        panel.pad(0, 0, 0, transcript::timestamp_width);
    return panel.child(div().row().items(Align::Start).gap(24).child(joined_column(digest)).child(left_column(digest)));
}

} // namespace

Element MembershipRow::render() const
{
    auto const box = notice_box(notice);
    // Comes first, so `expanded` has no effect on leavers.
    if (left_channel)
        return box.child(row_with_timestamp(notice.time, leavers(*this)));
    if (members.size() > 1 && !expanded)
        return box.child(row_with_timestamp(notice.time, stacked_joiners(*this)));
    // Replaces the line height of 20, so that the time stands level with chips of 24.
    return box.child(row_with_timestamp(notice.time, joiner_chips(*this)).line_height(chip_height));
}

Element DigestRow::render() const
{
    auto const box = notice_box(notice).child(row_with_timestamp(notice.time, digest_header(*this)));
    // At 0 the lists are not built and the scroll handles go unused. The gap grows along with the
    // panel, so nothing jumps by 4 when it appears.
    if (expansion > 0)
        box.gap(4 * expansion).child(digest_panel(*this));
    return box;
}

} // namespace ui::sc2

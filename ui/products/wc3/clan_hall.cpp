/*
 * Builds the three bodies of the clan hall as plain functions of their arguments. `clan_awaited`
 * and `no_clan` are centred messages; `clan_roll` stacks the banner, a failure if there is one,
 * the heading and a scrolling list of members. The list gets its rows through `ClanRoll::member`,
 * and `member_row` puts together the badge, the name, the rank and the presence dot. The scroll
 * position belongs to the caller's `ClanRoll`, not to this code.
 */
#include "ui/products/wc3/clan_hall.h"

#include "ui/foundation/fonts.h"
#include "ui/foundation/scrollbar.h"
#include "ui/products/letter_spacing.h"
#include "ui/products/wc3/palette.h"

#include <fmt/core.h>

namespace ui::wc3 {

using namespace toolkit;

namespace {

constexpr auto game = ProductKind::Warcraft3;
constexpr float member_height = 40, list_padding = 8;
constexpr uint32_t chieftain = 1;
constexpr Color banner_top = rgb(0x171006), plain_edge = rgb(0x6e5a38), other_name = rgb(0xe8dcc0);

Element hall_body()
{
    return div().col().font(fonts::body);
}

Element message_column()
{
    return hall_body().center().gap(10).text_align(Align::Center);
}

Element words(std::string_view content, float size, Color color)
{
    return text(content).font_size(size).color(color);
}

Element banner(ClanRoll const& clan)
{
    // Limits the texts that the clan's officers have written, so that there is room for the roster.
    constexpr int most_lines = 3;
    auto const paragraph = [](std::string_view content, Color color) {
        return content.empty() ? Element{} : words(content, 12, color).line_height(16).ellipsis(most_lines);
    };
    auto const title = div().row().items(Align::End).gap(9).min_w(0);
    // The name may shrink and ends in an ellipsis while the tag is fixed, so a long name is
    // shortened and the tag stays whole.
    title.child(words(clan.name, 21, palette::text).font(fonts::friz_quadrata).weight(fonts::bold).min_w(0).ellipsis())
        .child(words(fmt::format("[{}]", clan.tag), 12, palette::text_quiet).fixed().nowrap().pad(0, 0, 3, 0));
    auto const names = div().col().gap(3).flex1().min_w(0);
    names.children({title, paragraph(clan.description, palette::text_aside),
                    paragraph(clan.message_of_the_day, palette::text_quiet)});

    // A count of 0 takes the plural too: "0 members".
    auto const count = clan.member_count == 1 ? "1 member" : fmt::format("{} members", clan.member_count);
    auto const row = div().fixed().row().items(Align::Center).gap(14).pad(14, 16, 14, 16).border(1, palette::edge);
    return row.bg(Gradient{.from = banner_top, .to = palette::stone})
        .child(names)
        .child(words(count, 11, palette::text_quiet).fixed());
}

Element roster_failure(std::string const& failure)
{
    auto const box = div().fixed().margin_top(10).pad(7, 10, 7, 10).border(1, palette::blood);
    return box.child(words("Roster unavailable: " + failure, 11, palette::warning));
}

Element roster_heading()
{
    auto const word = letter_spaced_text("ROSTER", 2).font_size(11).weight(fonts::bold).color(palette::gold);
    auto const rule = div().flex1().h(1);
    rule.bg(Gradient{90, palette::edge_lit.with_alpha(0.8f), palette::edge_lit.with_alpha(0)});
    return div().fixed().margin_top(16).row().items(Align::Center).gap(10).child(word).child(rule);
}

Element rank_badge(ClanMemberRow const& member)
{
    bool const highlighted = member.is_self || member.rank == chieftain;
    // The width is only a minimum, so a rank of several digits widens the badge instead of
    // spilling over its border.
    auto const badge = div().min_w(26).h(26).fixed().row().center().bg(palette::stone_lit);
    return badge.border(1, highlighted ? palette::edge_lit : plain_edge)
        .child(words(std::to_string(member.rank), 12, highlighted ? palette::gold : palette::text_quiet));
}

Element name_line(ClanMemberRow const& member)
{
    auto const name = words(member.display_name, 14, other_name).min_w(0).ellipsis();
    auto const line = div().row().items(Align::Baseline).gap(6).min_w(0).child(name);
    if (!member.is_self)
        return line;
    // `name` is already a child of `line`, so this relies on both handles referring to the same
    // element.
    name.weight(fonts::bold).color(palette::text);
    return line.child(words("— you", 11, palette::text_aside).fixed());
}

Element member_row(ClanMemberRow const& member, size_t position)
{
    auto const rank = member.rank == chieftain ? words("Chieftain", 11, palette::gold)
                                               : words(fmt::format("Rank {}", member.rank), 11, palette::text_quiet);
    // An absent member's dot is invisible but still takes up space, so that the ranks line up.
    auto const dot = div().size(8, 8).fixed().radius(4);
    if (member.present)
        dot.bg(palette::green).shadow({.color = palette::green.with_alpha(0.9f), .blur = 6});

    // The position in the id tells the rows apart. The height must equal the one that `roster`
    // passes to `uniform_list`.
    auto const row = div().id({"wc3-clan-member", position}).h(member_height).row().items(Align::Center).gap(11);
    if (member.is_self)
        row.bg(palette::gold.with_alpha(0.04f));
    row.pad_x(10).nowrap().hover([](Refinement look) { look.bg(palette::gold.with_alpha(0.07f)); });
    // Only the name line grows, which pushes the rank and the dot to the right edge of the row.
    return row.children({rank_badge(member), name_line(member).flex1(), rank.fixed(), dot});
}

Element roster(ClanRoll const& clan)
{
    // Captures a copy of the function, not a reference to `clan`, so that the list can still ask
    // for rows when `clan` itself is gone. The views in a returned row must be valid at that time,
    // so the strings behind them have to live long enough.
    auto const list = uniform_list(clan.scroll, clan.member_count, member_height,
                                   [member = clan.member](size_t at) { return member_row(member(at), at); });
    list.id("wc3-clan-roster-scroll").cover().pad(list_padding, 10, list_padding, 10);
    auto const box = div().margin_top(6).border(1, palette::edge.with_alpha(0.5f)).bg(palette::stone.with_alpha(0.85f));
    return box.child(attach_scrollbar(list, clan.scroll, ScrollbarStyle::for_product(game)));
}

Element empty_note()
{
    auto const note = div().margin_top(10).grow().min_h(80).col().center().gap(10);
    return note.border(1, palette::edge_lit.with_alpha(0.4f))
        .child(words("The hall stands empty.", 13, palette::text_aside).italic())
        .child(words("No one else is sworn to this clan.", 11, palette::edge_lit));
}

} // namespace

Element clan_awaited(std::optional<std::string> const& failure)
{
    auto const column = message_column();
    column.child(words("CONSULTING THE CLAN LEDGER", 15, palette::gold))
        .child(words("Waiting for Battle.net to report this account's clan state.", 12, palette::text_aside));
    // The waiting text stays and the reason goes below it. The limit of 480 keeps a long reason
    // inside the hall's width of 640.
    if (failure)
        column.child(words("Clan state unavailable: " + *failure, 11, palette::warning).max_w(480));
    return column;
}

Element no_clan()
{
    return message_column()
        .child(words("NO CLAN", 16, palette::gold).weight(fonts::bold))
        .child(words("Battle.net reported no Warcraft III clan for this account.", 12, palette::text_aside));
}

Element clan_roll(ClanRoll const& clan)
{
    auto const column = hall_body().clip().child(banner(clan));
    // A failure does not replace the roster: the message goes above the members that `clan` still
    // lists.
    if (clan.failure)
        column.child(roster_failure(*clan.failure));
    column.child(roster_heading());
    // From two members on, the list takes all the height that remains. With one or none it is
    // exactly one row high, 40 + 2 * 8 + 2 = 58, where the last 2 are the top and bottom borders,
    // and the note takes the space below.
    if (clan.member_count >= 2)
        return column.child(roster(clan).flex1().min_h(0));
    return column.child(roster(clan).h(member_height + 2 * list_padding + 2).fixed()).child(empty_note());
}

} // namespace ui::wc3

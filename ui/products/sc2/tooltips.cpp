/*
 * Builds the tooltips for channels and people, and attaches the latter to other elements. Both are
 * panels of fixed size on which each line has its own absolute position, so a missing detail never
 * moves the lines below. The text helpers are shared; only the person's tooltip has a portrait,
 * which its upper two lines make room for.
 */
#include "ui/products/sc2/tooltips.h"

#include "ui/foundation/fonts.h"
#include "ui/products/popup.h"
#include "ui/products/portrait.h"
#include "ui/products/sc2/palette.h"

#include <fmt/core.h>

namespace ui::sc2 {

using namespace toolkit;

namespace {

constexpr float side_margin = 16;
// The portrait begins at 12 and is 56 wide, so it ends at 68 and leaves a gap of 12.
constexpr float beside_portrait = 80;
constexpr Color divider_color = rgba(0x185378a6);

/// One line across the tooltip, cut at its right margin.
Element line_at(float top, float height, float left = side_margin)
{
    return div().absolute().left(left).right(side_margin).top(top).h(height).row().items(Align::Center).clip().nowrap();
}

Element title(std::string_view name, float size)
{
    return text(name).font(fonts::body).weight(fonts::bold).font_size(size).color(palette::text);
}

Element field_row(std::string_view label, std::string_view value, float top)
{
    // The label's fixed width lines up the values of all fields at 16 + 76 = 92.
    return line_at(top, 18)
        .child(text(label).w(76).fixed().weight(fonts::bold).font_size(10).color(palette::text_dim))
        .child(text(value).flex1().min_w(0).font_size(11).color(palette::text));
}

Element presence_line(PresenceStatus presence)
{
    return line_at(51, 18, beside_portrait)
        .gap(5)
        .child(image(presence_icon(presence), Fit::Contain).size(13, 13).fixed())
        .child(text(presence_word(presence)).font_size(11.5f).color(palette::text_dim));
}

std::string presence_text(Sc2RosterEntry const& person)
{
    auto const word = presence_word(person.presence);
    // Gives "In Game · #42" with an id and "In Game" without.
    return person.presence_id ? fmt::format("{} · #{}", word, *person.presence_id) : std::string(word);
}

} // namespace

Element ChannelTooltip::render() const
{
    auto const panel = tooltip_panel(300, 146).font(fonts::eurostile);
    // The fields follow each other at steps of 26, and the last ends at 114 + 18 = 132 of the
    // panel's 146. Shard 0 counts as reported, since the test is whether there is a value, not
    // whether it is zero.
    panel.child(line_at(17, 24).child(title(name, 15)))
        .child(line_at(49, 1).bg(divider_color))
        .child(field_row("TYPE", kind, 62))
        .child(field_row("SHARD", shard ? std::to_string(*shard) : "Not reported", 88))
        .child(field_row("IDENTITY", identity, 114));
    return tooltip_open_animation(panel, "channel-tooltip-open");
}

Element RosterTooltip::render() const
{
    auto const panel = tooltip_panel(286, 152).font(fonts::eurostile);
    panel.child(framed_portrait(entry.portrait, 56, 48).absolute().left(12).top(16))
        .child(line_at(22, 22, beside_portrait).child(title(entry.name, 14)))
        .child(presence_line(entry.presence))
        .child(field_row("CHANNEL", channel, 86))
        .child(field_row("PRESENCE", presence_text(entry), 114));
    return tooltip_open_animation(panel, "roster-tooltip-open");
}

Element with_person_tooltip(Element element, Sc2RosterEntry const& person, std::string_view channel)
{
    // The callback runs only when the tooltip opens, so it owns copies of the person and the
    // channel's name. The arguments may be gone by then.
    return element.tooltip([tooltip = RosterTooltip{person, std::string(channel)}] { return tooltip.render(); });
}

} // namespace ui::sc2

/*
 * Builds the bar that shows a party's members and the chip that marks party mode in the composer.
 * party_strip takes the party's channel, draws at most four of its members through member_row and
 * member_cell, and treats the first member as the leader. No state is kept here; the elements are
 * built from the arguments on each call. Click handlers hold a raw pointer to the view, which has
 * to outlive them: clicks on the strip append a notice, and a click on the chip calls
 * leave_party_mode.
 */
#include "app/products/sc2/composer/party_strip.h"

#include "app/products/sc2/actions/transcript.h"
#include "app/products/sc2/composer/actions.h"
#include "ui/foundation/fonts.h"
#include "ui/products/portrait.h"
#include "ui/products/sc2/palette.h"

#include <fmt/core.h>

namespace app::composer {
namespace {

using namespace toolkit;
namespace fonts = ui::fonts;
namespace palette = ui::sc2::palette;

constexpr std::size_t party_size = 4;
constexpr float cell_size = 26;
// Also the border colour of the presence dot, so that the dot looks cut out of the strip. Both
// uses need the same colour for that.
constexpr auto strip_ground = hsla(0.4259f, 0.6f, 0.0294f, 0.9216f);
constexpr auto hovered_green = hsla(0.4093f, 0.7310f, 0.6647f, 1);

Element caption(std::string_view label, float size)
{
    return text(label).fixed().font(fonts::eurostile_extended).weight(fonts::bold).font_size(size);
}

// Leaves padding, click handler and content to the caller.
Element green_button(Id id)
{
    return div()
        .id(id)
        .fixed()
        .radius(2)
        .bg(palette::green)
        .color(palette::on_green)
        .cursor(Cursor::Hand)
        .hover([](Refinement style) { style.bg(hovered_green); });
}

// The handler keeps the bare character pointer, so the notice must live as long as the handler.
// The callers pass string literals, which last for the whole program.
auto tell(OmbrivantelView& view, char const* notice)
{
    return [view = &view, notice](Event const&) { append_notice(*view, notice); };
}

Element member_cell(ChannelMember const& member, bool leads)
{
    auto cell = div().fixed().size(cell_size, cell_size).opacity(ui::is_dimmed(member.presence) ? 0.6f : 1);
    cell.child(ui::framed_portrait(member.portrait, cell_size, 22));
    // An available member gets no dot, so a dot marks a presence other than that.
    if (member.presence != PresenceStatus::Available)
        cell.child(div()
                       .absolute()
                       .right(-2)
                       .bottom(-2)
                       .size(8, 8)
                       .radius(4)
                       .border(1, strip_ground)
                       .bg(ui::presence_color(member.presence)));
    if (leads)
        cell.child(text("♦").absolute().left(-3).top(-6).font_size(9).color(palette::clan));
    return cell;
}

Element invite_button(OmbrivantelView& view)
{
    return div()
        .id("party-invite")
        .row()
        .center()
        .fixed()
        .size(cell_size, cell_size)
        .border(1, palette::green.with_alpha(0.5f))
        .dashed()
        .font_size(13)
        .cursor(Cursor::Hand)
        .hover([](Refinement style) { style.bg(palette::green.with_alpha(0.12f)); })
        .on_click(tell(view, "Inviting to a party is not implemented yet. Invite from the game client."))
        .child("+");
}

Element member_row(OmbrivantelView& view, OpenChannel const& party)
{
    // Members past the fourth are neither drawn nor counted. Six members give four cells, no
    // invite button and "4 / 4"; three give three cells, the button and "3 / 4".
    auto const shown = std::min(party.members.size(), party_size);
    auto row = div().row().items(Align::Center).gap(6).font(fonts::eurostile);
    for (std::size_t index = 0; index < shown; ++index)
        row.child(member_cell(party.members[index], index == 0));
    if (shown < party_size)
        row.child(invite_button(view));
    return row.child(
        text(fmt::format("{} / {}", shown, party_size)).fixed().margin_left(4).font_size(10).color(palette::text_soft));
}

} // namespace

Element party_strip(OmbrivantelView& view, OpenChannel const& party)
{
    // The emptiness check has to come first, because front() on an empty list is undefined. An
    // empty party therefore gets the "READY" label.
    bool const user_leads = !party.members.empty() && party.members.front().member_id == party.own_member_id;
    // The empty flex1 child takes the width that is left over and so pushes the action button to
    // the far end.
    return div()
        .id("party-strip")
        .row()
        .fixed()
        .h(party_strip_height)
        .max_w(480)
        .items(Align::Center)
        .gap(10)
        .pad_x(10)
        .bg(strip_ground)
        .border(1, palette::green.with_alpha(0.45f))
        .radius(2)
        .color(palette::green)
        .child(caption("PARTY", 9.5f))
        .child(member_row(view, party))
        .child(div().flex1())
        .child(
            green_button("party-action")
                .pad(3, 8, 3, 8)
                .on_click(tell(view, "Queueing from Ombrivantel is not implemented yet. Queue from the game client."))
                .child(caption(user_leads ? "QUEUE" : "READY", 9.5f)));
}

Element party_token(OmbrivantelView& view)
{
    return green_button("composer-party-token")
        .row()
        .items(Align::Center)
        .gap(6)
        .pad(2, 5, 2, 5)
        .on_click([view = &view](Event const&) { leave_party_mode(*view); })
        .child(caption("PARTY", 9))
        .child(text("×").font(fonts::eurostile).font_size(10).color(palette::on_green.with_alpha(0.7f)));
}

} // namespace app::composer

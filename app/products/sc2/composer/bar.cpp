/*
 * Draws the bottom bar: the text field, the friends button and, while the user is in a party, a
 * strip above them. The look of the field follows the channel that the next line would go to,
 * which can be the party instead of the selected tab. Placeholder, highlights and style are
 * written into the shared composer input on each render, just before it is drawn.
 */
#include "app/products/sc2/composer/bar.h"

#include "app/chat/channel_view.h"
#include "app/chat/typing.h"
#include "app/products/sc2/actions/conversations.h"
#include "app/products/sc2/composer/party_strip.h"
#include "app/products/sc2/composer/popup.h"
#include "ui/foundation/fonts.h"
#include "ui/products/controls.h"
#include "ui/products/sc2/palette.h"

namespace app {
namespace {

using namespace toolkit;
namespace palette = ui::sc2::palette;

constexpr float row_height = 42;
constexpr float spacing = 8;
constexpr ui::TextInputStyle input_style{
    .placeholder_color = rgb(0x4a5a70), .caret_color = palette::accent_light, .caret_width = 1.5f};
constexpr auto mention_ground = palette::accent.with_alpha(0.15f);
constexpr auto party_ground = hsla(0.4167f, 0.6667f, 0.0235f, 1);

// The background and border of a box in one state. They are kept as a pair so that hovering and
// pressing change both together.
struct BoxColors {
    Color ground, edge;
};

constexpr BoxColors friends_idle{hsla(0.6026f, 0.4483f, 0.1137f, 1), hsla(0.5918f, 0.3577f, 0.2686f, 1)};
constexpr BoxColors friends_hovered{hsla(0.5958f, 0.4762f, 0.1647f, 1), hsla(0.5833f, 0.4364f, 0.4314f, 1)};
constexpr BoxColors friends_pressed{hsla(0.5899f, 0.5207f, 0.2373f, 1), hsla(0.5779f, 0.5259f, 0.5451f, 1)};
constexpr BoxColors badge_colors{hsla(0.5906f, 0.4524f, 0.4941f, 1), hsla(0.5747f, 0.7532f, 0.6980f, 1)};

Color command_color(ComposerTokenKind kind)
{
    if (kind == ComposerTokenKind::Join)
        return palette::clan;
    // A party command gets the same green as the frame of the field in party mode.
    return kind == ComposerTokenKind::Whisper ? palette::whisper : palette::green;
}

std::vector<ui::TextHighlight> highlights_of(OmbrivantelView const& view, std::string_view line)
{
    // In a command, just the marker is coloured. Mentions in its argument stay plain, because the
    // function returns here.
    if (auto const command = composer::parse_slash_command(line))
        return {{command->marker.start, command->marker.end, command_color(command->kind)}};
    // Highlighting thousands of pasted mentions would delay every keystroke.
    if (view.active_surface().complaint_about_length(line))
        return {};
    std::vector<ui::TextHighlight> highlights;
    for (auto const mention : composer::mentions(line))
        highlights.push_back({mention.start, mention.end, palette::accent_light, mention_ground});
    return highlights;
}

char const* placeholder_of(OmbrivantelView& view)
{
    auto const* const channel = composer_channel(view);
    if (!channel)
        return "Use + to join a channel";
    // Shown only while connected. Offline, the join can't make progress, so the general
    // placeholder is used.
    if (!channel->joined() && view.sc2_session().status.connected())
        return "Joining…";
    return composer_placeholder(view, channel->is_party() ? "Message your party" : "Press Enter to chat");
}

Element composer_field(OmbrivantelView& view)
{
    auto& input = *view.sc2_ui->inputs.composer;
    input.placeholder = placeholder_of(view);
    // Computed from the current text on each render, so the ranges fit the text about to be drawn.
    input.highlights = highlights_of(view, input.text());
    input.style = input_style;

    auto field = div().id("composer").row().flex1().min_w(0).items(Align::Center).gap(8).pad_x(12).radius(2);
    field.font(ui::fonts::body).font_size(13.5f).color(palette::text).cursor(Cursor::Text);
    // Takes the selected tab and not the target of the line, since its transcript is the one on
    // screen. In party mode the two can differ.
    auto const* const channel = view.sc2_ui->selected_channel();
    view.sc2_ui->inputs.as_composer(view, field, channel ? channel->transcript.selection : nullptr);
    // The party look replaces the usual input frame, including its focus state, and puts a token
    // before the text.
    if (auto const* const target = composer_channel(view); target && target->is_party())
        field.bg(party_ground)
            .border(1, palette::green.with_alpha(0.6f))
            .shadow({.color = palette::green.with_alpha(0.2f), .blur = 12})
            .child(composer::party_token(view));
    else
        ui::input_frame(field, ProductKind::StarCraft2, view.sc2_ui->inputs.role() == InputRole::Composer);
    // The minimum width of 0 lets the input shrink below the width of its text. Without it, a long
    // line could push the friends button aside.
    return field.child(div().flex1().min_w(0).h(pct(100)).child(input.render()));
}

Element online_badge(std::size_t count)
{
    // The negative offsets push the badge 8 above and 5 to the right of the box around the button,
    // so it overlaps the corner. It has a minimum width and not a fixed one, so larger counts
    // still fit.
    return div()
        .id("friends-online")
        .absolute()
        .top(-8)
        .right(-5)
        .row()
        .center()
        .min_w(19)
        .h(18)
        .pad_x(4)
        .bg(badge_colors.ground)
        .border(1, badge_colors.edge)
        .radius(2)
        .font_size(10.5f)
        .color(palette::text_bright)
        .child(std::to_string(count));
}

Element friends_button(OmbrivantelView& view)
{
    auto const look = [](BoxColors colors) {
        // Captures the colours by value, because the style callback runs after `look` has
        // returned.
        return [colors](Refinement style) { style.bg(colors.ground).border_color(colors.edge); };
    };
    auto button = div().id("friends").row().center().full().radius(2).cursor(Cursor::Hand);
    button.bg(friends_idle.ground)
        .border(1, friends_idle.edge)
        .hover(look(friends_hovered))
        .pressed(look(friends_pressed))
        .on_click(overlay_toggler(view, ShellOverlay::Social))
        .child(image(asset("images/icons/friends.png")).size(28, 28));
    // The badge is a sibling of the button and comes after it, so it is drawn on top and keeps its
    // colours when the button is hovered or pressed.
    return div()
        .fixed()
        .w(56)
        .h(row_height)
        .child(button)
        .child(online_badge(view.sc2_session().social.online_friends()));
}

} // namespace

Element render_composer_bar(OmbrivantelView& view)
{
    // Null without a party. This one pointer decides both whether the strip is drawn and how far
    // the popup is moved, so the two can't disagree.
    auto const* const party = view.sc2_ui->party();
    auto bar = div().col().fixed().gap(spacing);
    if (party)
        bar.child(composer::party_strip(view, *party));
    // The popup gets the height of the strip plus one gap as its offset, to keep clear of the
    // strip. Without a party the offset is 0. A change to the gap between strip and row must use
    // `spacing` in both places.
    return bar.child(
        div()
            .id("composer-row")
            .row()
            .fixed()
            .h(row_height)
            .gap(spacing)
            .child(composer::render_composer_popup(view, party ? composer::party_strip_height + spacing : 0))
            .child(composer_field(view))
            .child(friends_button(view)));
}

} // namespace app

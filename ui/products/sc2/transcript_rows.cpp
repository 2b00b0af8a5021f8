#include "ui/products/sc2/transcript_rows.h"

#include "ui/foundation/fonts.h"
#include "ui/patterns/transcript.h"
#include "ui/products/portrait.h"
#include "ui/products/sc2/chat_text.h"
#include "ui/products/sc2/palette.h"

#include <fmt/core.h>

namespace ui::sc2 {

using namespace toolkit;

namespace {

constexpr float rightwards = 90;
constexpr float party_edge = 2, party_indent = 8;
constexpr Color invitation_ground = rgba(0x030c08eb);
constexpr Color invitation_edge = palette::green.with_alpha(0.45f);
constexpr Color accept_hovered = rgb(0x6be8a4);

std::vector<Run> runs_of(StyledTranscriptText const& line)
{
    std::vector<Run> runs;
    for (auto const [start, end] : line.link_ranges)
        runs.push_back({.begin = start, .end = end, .color = palette::green});
    if (line.emphasis)
        runs.push_back({.begin = line.emphasis->start,
                        .end = line.emphasis->end,
                        .color = line.accent_color,
                        .family = fonts::eurostile,
                        .weight = fonts::bold});
    return runs;
}

Element party_label()
{
    auto const label = div().fixed().margin(2, 6, 0, 0).pad_x(5).radius(2).bg(palette::green).line_height(16);
    return label.font(fonts::eurostile_extended)
        .font_size(9)
        .weight(fonts::bold)
        .color(palette::on_green)
        .child("PARTY");
}

/// Adds a green left edge and tint. They extend to the left, so that the text stays aligned with the other rows.
Element in_party_colors(Element row)
{
    row.border(0, 0, 0, party_edge, palette::green).pad(0, 0, 0, party_indent).margin_left(-party_edge - party_indent);
    return row.bg(Gradient{rightwards, palette::green.with_alpha(0.15f), palette::green.with_alpha(0)});
}

Element answer_button(PartyInvitationRow const& invitation, bool accept)
{
    auto const button = div().id({"party-invitation-answer", invitation.invitation_id * 2 + accept}).fixed();
    button.pad(4, 9, 4, 9).radius(2).font(fonts::eurostile_extended).weight(fonts::bold).font_size(9.5f);
    button.occlude(Occlusion::AllButWheel)
        .cursor(Cursor::Hand)
        .on_click([on_answer = invitation.on_answer, accept](Event const& click) {
            if (!click.slipped)
                on_answer(accept);
        });
    if (accept) {
        button.bg(palette::green).color(palette::on_green).hover([](Refinement look) { look.bg(accept_hovered); });
        return button.child("ACCEPT");
    }
    button.border(1, invitation_edge).color(palette::text_dim).hover([](Refinement look) {
        look.color(palette::text);
    });
    return button.child("DECLINE");
}

} // namespace

Element TranscriptLine::render() const
{
    auto line = membership_line(model);
    auto const words = selectable_text({"transcript-text", row_key}, {.text = line.text,
                                                                      .runs = runs_of(line),
                                                                      .links = std::move(line.links),
                                                                      .row_key = row_key,
                                                                      .selection = selection});
    transcript::RowPieces pieces{.text_color = line.color, .text = words};
    if (show_timestamps)
        pieces.timestamp = time_cell(model.time);

    auto const* chat = std::get_if<TranscriptRowModel::Chat>(&model.content);
    bool const party = chat && chat->in_party;
    if (party && !continues_run)
        pieces.labels.push_back(party_label());
    if (chat)
        pieces.portrait = small_portrait(chat->speaker.portrait, 16);

    auto const row = transcript::row(pieces).id({"transcript-row", row_key}).cursor(Cursor::Text);
    return party ? in_party_colors(row) : row;
}

Element joined_row(std::string time, TranscriptRowModel::Joined const& joined)
{
    transcript::DividerLook const look{
        .font = fonts::eurostile,
        .rule = palette::accent.with_alpha(0.5f),
        .words = palette::accent_light,
        .channel = palette::text_bright,
        .aside = palette::text_dim,
        .word_gap = 4,
    };
    return transcript::divider_row(look, divider_of(std::move(time), joined));
}

Element PartyInvitationRow::render() const
{
    auto const words = div().flex1().min_w(0).row().gap(5).clip().nowrap().font(fonts::body).font_size(12.5f);
    words.child(toolkit::text(inviter).fixed().color(palette::clan)).child(toolkit::text(text).color(palette::text));

    auto const card = div().id({"party-invitation", invitation_id}).h(40).margin(2, 0, 2, 0).row().items(Align::Center);
    card.gap(10).pad_x(10).bg(invitation_ground).border(1, invitation_edge).radius(2);
    return card.child(framed_portrait(portrait, 26, 22))
        .child(words)
        .child(answer_button(*this, true))
        .child(answer_button(*this, false));
}

Element time_cell(std::string_view time)
{
    return transcript::timestamp_cell(fmt::format("[{}]", time), fonts::eurostile, palette::text_dim);
}

} // namespace ui::sc2

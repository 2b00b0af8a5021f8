/*
 * Draws the completion popup above the composer from the state in `sc2_ui->completion`.
 * render_composer_popup picks the model that is showing or, failing that, the one fading out, and
 * animates the result of popup, which stacks a panel, the rows and a footer with key hints. Each
 * row is drawn by the entry_row overload for its entry type, or by direct_row past the last entry.
 * Clicks go to apply_completion, while pointer events write back only the `pointed_at` flag.
 */
#include "app/products/sc2/composer/popup.h"

#include "app/products/sc2/composer/actions.h"
#include "app/products/sc2/composer/people.h"
#include "system/unicode.h"
#include "ui/foundation/easing.h"
#include "ui/foundation/fonts.h"
#include "ui/patterns/kept_order.h"
#include "ui/products/popup.h"
#include "ui/products/portrait.h"
#include "ui/products/sc2/palette.h"
#include "ui/products/social/person.h"

namespace app::composer {
namespace {

using namespace toolkit;
namespace fonts = ui::fonts;
namespace palette = ui::sc2::palette;

constexpr auto divider = palette::panel_edge.with_alpha(0.7f);
constexpr float icon_size = 22;
constexpr float faint = 0.55f;
constexpr std::uint64_t lively_member_count = 10;

// The popup rests this far from the bottom, plus whatever the caller raises it by, and slides over
// `travel` while it fades.
constexpr float resting_bottom = 50;
constexpr float travel = 10;
constexpr Motion opening{140ms, ui::ease_in_out_quad};
constexpr Motion closing{120ms, ui::ease_in_out_quad};

struct Colors {
    Color highlighted_name, hovered, highlighted, accent;
};

constexpr Colors blue{palette::text_bright, palette::hovered_ground, palette::selected_ground.with_alpha(0.5f),
                      palette::accent_light};
constexpr Colors violet{rgb(0xf3e6ff), rgba(0x50287859), rgba(0x50287899), palette::whisper};

/// How a row is drawn. The part of its name that matches `query` is underlined.
struct RowLook {
    Colors colors;
    std::string_view query;
    bool highlighted;
};

Element one_line()
{
    // A minimum width of 0 lets the line shrink below the width of its content, so a long name is
    // clipped instead of pushing the rest of the row aside.
    return div().row().flex1().min_w(0).gap(4).clip().nowrap();
}

Element highlighted_name(std::string_view name, RowLook const& look)
{
    // There may be no match, for instance if a person was found by the full name and the shorter
    // one is shown. The default range then leaves the name without an underline.
    auto const match = find_ignoring_case(name, look.query).value_or(ByteRange{});
    return text(name, {{.begin = match.start, .end = match.end, .color = look.colors.accent, .underline = true}})
        .font(fonts::body)
        .color(look.highlighted ? look.colors.highlighted_name : palette::text);
}

Element row_frame(RowLook const& look)
{
    auto row = div().row().fixed().items(Align::Center).gap(10).pad_x(7).cursor(Cursor::Hand);
    // Both kinds of row have a left border of the same width, so the content doesn't shift when
    // the highlight moves. Only rows without the highlight react to hovering.
    if (look.highlighted)
        return row.border(0, 0, 0, 2, look.colors.accent).bg(look.colors.highlighted);
    return row.border(0, 0, 0, 2, {}).hover([ground = look.colors.hovered](Refinement style) { style.bg(ground); });
}

Element entry_row(ChannelCandidate const& channel, RowLook const& look)
{
    // The box is kept even without an icon, so that the names line up.
    auto icon = div().fixed().size(icon_size, icon_size);
    if (!channel.icon.empty())
        icon.border(1, palette::accent.with_alpha(0.5f)).child(image(asset(channel.icon)).full());

    // Only a count known to be 0 makes the row faint. An unknown count doesn't equal 0 and leaves
    // it at full opacity.
    auto row = row_frame(look).h(38).font(fonts::eurostile).opacity(channel.member_count == 0u ? faint : 1);
    row.child(icon).child(one_line().font_size(13).child(highlighted_name(channel.name, look)));
    if (!channel.label.empty())
        row.child(text(unicode::to_upper(channel.label)).fixed().font_size(10).color(palette::text_soft));

    // The column keeps its width when the count is unknown, which keeps the labels aligned. A
    // count of 10 is green, 9 is dim.
    auto count = div().row().fixed().w(44).justify(Justify::End).font_size(11);
    if (channel.member_count)
        count.color(*channel.member_count >= lively_member_count ? palette::green : palette::text_dim)
            .child(std::to_string(*channel.member_count));
    return row.child(count);
}

Element entry_row(PersonCompletion const& person, RowLook const& look)
{
    auto name = div().row().gap(4).font_size(12.5f);
    if (person.clan_tag)
        name.child(text("<" + *person.clan_tag + ">").fixed().font(fonts::body).color(palette::text_soft));
    name.child(highlighted_name(person.name, look));

    auto subtitle = text(person.subtitle).font(fonts::eurostile).font_size(10);
    subtitle.color(look.highlighted ? look.colors.accent : palette::text_dim);

    return row_frame(look)
        .h(40)
        .opacity(person.offline ? faint : 1)
        .child(ui::framed_portrait(person.portrait, 24, 20))
        .child(div().col().flex1().min_w(0).clip().nowrap().child(name).child(subtitle))
        .child(ui::social::presence_dot(person.presence, ProductKind::StarCraft2));
}

Element direct_row(RowLook const& look)
{
    return row_frame(look)
        .h(30)
        .margin_top(4)
        .border(1, 0, 0, 2, divider)
        .font(fonts::eurostile)
        .color(palette::clan)
        .child(div().row().center().fixed().w(icon_size).font_size(12).child("+"))
        .child(one_line()
                   .items(Align::Baseline)
                   .font_size(11.5f)
                   .child(text("Create channel").fixed().color(palette::text_soft))
                   .child(text('"' + std::string(look.query) + '"').font(fonts::body)));
}

Element key_hint(std::string_view key, std::string_view action)
{
    return div().row().items(Align::Center).gap(4).child(text(key).color(palette::text_soft)).child(action);
}

Element footer(ComposerTokenKind kind)
{
    // The hints are plain text without handlers, so they have to be kept in step with what the
    // keys do for each kind of token.
    auto hints = div().row().fixed().h(26).items(Align::Center).gap(14).pad_x(7).border(1, 0, 0, 0, divider);
    hints.font(fonts::eurostile).font_size(9.5f).color(palette::text_dim).child(key_hint("↑↓", "navigate"));
    if (kind == ComposerTokenKind::Mention)
        hints.child(key_hint("↵ tab", "mention"));
    if (kind == ComposerTokenKind::Whisper)
        hints.child(key_hint("↵", "whisper"));
    if (kind == ComposerTokenKind::Join)
        hints.child(key_hint("↵", "join")).child(key_hint("tab", "complete"));
    return hints.child(key_hint("esc", "dismiss"));
}

Element rows(OmbrivantelView& view, ComposerPopupModel const& model, Choice const& highlighted)
{
    // The highlight is held as a choice and looked up as a row here, since a row's position
    // depends on the current entries.
    auto const highlighted_row = model.row_of(highlighted);
    auto list = div().col().pad_y(6);
    for (std::size_t index = 0; index < model.row_count(); ++index) {
        RowLook const look{model.token.kind == ComposerTokenKind::Whisper ? violet : blue, model.token.argument,
                           index == highlighted_row};
        // A generic lambda, so that std::visit selects the entry_row overload for the type held by
        // the entry.
        auto const draw = [&look](auto const& entry) { return entry_row(entry, look); };
        auto const row = index < model.entries.size() ? std::visit(draw, model.entries[index]) : direct_row(look);
        auto const choice = model.choice_at(index);
        // The id is derived from the choice and not from the index, so a row's identity follows
        // what it stands for when the list changes.
        row.id({"join-command-row", ui::row_id_of(choice, "join-command-rows")});
        // The handler takes the choice by value, because it runs after this function has returned.
        list.child(row.on_click(
            [view = &view, choice](Event const& click) { apply_completion(*view, *click.window, choice); }));
    }
    return list;
}

Element popup(OmbrivantelView& view, ComposerPopupModel const& model, Choice const& highlighted)
{
    // The pointer handlers keep this address, so the completion state has to outlive the element.
    auto* const completion = &view.sc2_ui->completion;
    // The hover callback clears `pointed_at` and a movement sets it, so hovering alone doesn't
    // count as pointing. The panel is the first child so that it lies behind the rows and the
    // footer.
    return div()
        .id("join-command-popup")
        .absolute()
        .left(0)
        .right(64)
        .max_w(480)
        .col()
        .pad(5)
        .shadow({.color = rgba(0x00000099), .dy = -8, .blur = 30})
        .occlude()
        .on_hover([completion] { completion->pointed_at = false; })
        .on(Event::Move, [completion] { completion->pointed_at = true; })
        .on_press([](Event const& press) { press.stop(); }) // The composer keeps focus.
        .child(ui::popup_panel())
        .child(rows(view, model, highlighted))
        .child(footer(model.token.kind));
}

} // namespace

Element render_composer_popup(OmbrivantelView& view, float raised_by)
{
    auto const& completion = view.sc2_ui->completion;
    // `shown` runs from 0 (hidden) to 1 (at rest). With `raised_by` at 38 the popup rests at 88,
    // so it fades in while rising from 78 to 88.
    auto const show = [bottom = resting_bottom + raised_by](Element element, float shown) {
        element.opacity(shown).bottom(bottom - travel * (1 - shown));
    };

    // A showing model takes precedence over one that is still fading, so the two are never drawn
    // together. The generation is part of the animation's id, which lets a new generation start
    // its own run.
    if (auto const* model = completion.showing())
        return popup(view, *model, completion.highlighted)
            .animate({"join-command-open", completion.generation}, opening, show);
    // The fading state carries its own model and highlight, so the popup keeps its last content on
    // the way out. Progress is reversed, which makes it sink by `travel` as it fades.
    if (auto const& fading = completion.closing)
        return popup(view, fading->model, fading->highlighted)
            .animate({"join-command-close", completion.generation}, closing,
                     [show](Element element, float t) { show(element, 1 - t); });
    // With nothing showing or fading, an empty element is returned.
    return {};
}

} // namespace app::composer

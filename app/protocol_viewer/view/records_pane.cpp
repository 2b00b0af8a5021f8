/*
 * Builds the list of captured records with its header, search box and service chips. Chips and
 * search narrow the rows, while the records keep their index in the whole list, by which rows are
 * drawn, numbered and selected. A click on a chip changes the filter and moves the keyboard to
 * this pane; a click on a row opens its record through the viewer. Rows and chips take their
 * colours from constant looks, chosen anew at each rendering.
 */
#include "app/protocol_viewer/view/records_pane.h"

#include "app/protocol_viewer/view/palette.h"
#include "app/protocol_viewer/view/side_pane.h"
#include "ui/foundation/fonts.h"
#include "ui/patterns/presets.h"
#include "ui/products/bars.h"

#include <fmt/core.h>

namespace app::protocol_viewer {

using namespace toolkit;

namespace {

constexpr float row_height = 50;
constexpr Color count_dot = rgb(0x3f5b6d);

struct ChipLook {
    Color border, fill, label, count;
};

constexpr ChipLook picked_chip{rgb(0x33a8f0), rgba(0x12315e99), rgb(0xe6f9ff), rgb(0x8fc9ea)};
constexpr ChipLook plain_chip{rgba(0x133e5bb3), {}, rgb(0x7d8fa8), rgb(0x4c657a)};
// Only the border and the label change under the pointer; fill and count stay as they are in
// plain_chip.
constexpr ChipLook hovered_chip{.border = rgba(0x2d88ac99), .label = rgb(0xa9b8cc)};

struct RowLook {
    Color title, size;
    // The opacity of the row's number, and how the neutral service colour is blended with the
    // service's own. Both are higher in a selected row.
    float position_alpha, service_tint;
};

constexpr RowLook selected_row{rgb(0xe6f9ff), rgb(0x8ebbd0), 1, 0.62f};
constexpr RowLook plain_row{rgb(0xd5e5f4), rgb(0x536f84), 0.82f, 0.48f};
constexpr Color untinted_service = rgb(0x7893a9);
constexpr Color row_rule = rgba(0x133e5b59);
constexpr Color selected_fill = rgba(0x12315e80), hovered_fill = rgba(0x12315e4d);
constexpr Shadow selected_glow{.color = rgba(0x33a8f01f), .blur = 12, .inset = true};

Element header(ProtocolViewer& viewer)
{
    auto const total = viewer.records.size(), shown = viewer.records.rows.indices().size();
    auto const counts = ui::pattern_row_style().font(ui::fonts::code).font_size(12).child(std::to_string(total));
    // With 120 records of which 7 match, the header reads "120 · 7 shown". If nothing is hidden,
    // the total stands alone.
    if (shown != total)
        counts.child(text("·").color(count_dot))
            .child(text(fmt::format("{} shown", shown)).color(palette::header_detail));
    auto const bar = ui::pattern_pane_style().id("protocol-record-filter-focus").cursor(Cursor::Text);
    return entering(bar, viewer, Pane::Records).child(ui::pane_caption("Records")).child(counts);
}

// The position serves only to give the chip an id of its own.
Element render_service_chip(ProtocolViewer& viewer, ServiceCount const& service, std::size_t position)
{
    bool const picked = viewer.records.is_picked(service.label);
    auto const& look = picked ? picked_chip : plain_chip;
    auto const chip = div().id({"protocol-service", position}).row().items(Align::Center).gap(5).h(18).fixed().pad_x(7);
    chip.border(1, look.border).bg(look.fill).color(look.label).cursor(Cursor::Hand);
    // A picked chip keeps its look, as the hover colours are made for the plain one and would dim
    // it.
    if (!picked)
        chip.hover([](Refinement hovered) { hovered.color(hovered_chip.label).border_color(hovered_chip.border); });
    return chip.pressed([](Refinement pressed) { pressed.opacity(0.7f); })
        .on_click([viewer = &viewer, label = service.label](Event const& click) {
            // The click's window supplies the time at which the list changes.
            viewer->records.toggle_service(label, click.window->now());
            viewer->focus.enter(Pane::Records, *click.window);
        })
        .child(service.label)
        .child(text(std::to_string(service.count)).font(ui::fonts::code).font_size(9.5f).color(look.count));
}

Element chips(ProtocolViewer& viewer)
{
    // Chips that don't fit in one line wrap to the next. The row is fixed, so the list below gives
    // up the height.
    auto const row = div().id("protocol-services").row().wrap().gap(4).fixed().pad(0, 12, 9, 12);
    std::size_t position = 0;
    for (auto const& service : viewer.records.services())
        row.child(render_service_chip(viewer, service, position++));
    return row.font(ui::fonts::eurostile).font_size(10).weight(600).nowrap();
}

// Figures neither shrink nor wrap, so in a narrow pane the names between them are cut instead.
Element figure(std::string_view digits, Color color)
{
    return text(digits).fixed().nowrap().font(ui::fonts::code).font_size(10.5f).color(color);
}

Element render_record_row(ProtocolViewer& viewer, std::size_t index)
{
    // The index refers to all records, whatever the filter hides.
    auto const& record = viewer.records[index];
    bool const selected = index == viewer.records.selected_index();
    auto const& look = selected ? selected_row : plain_row;

    auto const row = div().id({"protocol-record", index}).h(row_height).row().items(Align::Center).gap(9).pad_x(12);
    row.border(0, 0, 1, 0, row_rule).cursor(Cursor::Hand).on_click([viewer = &viewer, index] {
        viewer->select_record(index);
    });
    // The selected row is marked by a fill, an inner glow and a strip at its left edge. Other rows
    // get a hover fill instead.
    if (selected)
        row.bg(selected_fill)
            .shadow(selected_glow)
            .child(div().absolute().top(0).bottom(0).left(0).w(2).bg(palette::accent));
    else
        row.hover([](Refinement hovered) { hovered.bg(hovered_fill); });
    row.pressed([](Refinement pressed) { pressed.opacity(0.92f); });

    auto const arrow = record.direction == inspect::Direction::Outgoing ? "→" : "←";
    auto const position_color = palette::of(record.direction).with_alpha(look.position_alpha);
    auto const service_color = mix(untinted_service, palette::service_colour(record.service), look.service_tint);
    // A minimum width of 0 lets the column become narrower than its text, which then ends in an
    // ellipsis.
    auto const names = div().flex1().min_w(0).col().gap(2);
    names.child(cut_line(record.summary).font_size(13.5f).weight(600).color(look.title))
        .child(cut_line(record.service).font_size(11.5f).color(service_color));
    // Numbers start at 1 and have at least two digits: index 4 shows 05, and index 99 shows 100.
    // They come from the index, not the position, so filtering doesn't renumber the records.
    return row.child(figure(fmt::format("{} {:02}", arrow, index + 1), position_color).w(32))
        .child(names)
        .child(figure(fmt::format("{} B", record.size), look.size));
}

} // namespace

Element render_records_pane(ProtocolViewer& viewer)
{
    // row_list turns positions into indices before it calls this function.
    auto const list = row_list("protocol-record-scroll", viewer.records.rows, row_height,
                               [viewer = &viewer](std::size_t index) { return render_record_row(*viewer, index); });
    return side_pane(viewer, Pane::Records,
                     {header(viewer), render_search_box(viewer, Pane::Records), chips(viewer),
                      entering(list.id("protocol-record-viewport"), viewer, Pane::Records)})
        .id("protocol-record-pane")
        .w(viewer.panes.record_pane_width())
        .border(0, 1, 0, 0, palette::pane_edge);
}

} // namespace app::protocol_viewer

/*
 * Draws one row of the field tree, from left to right: toggle, name, value, type and range. The
 * state of the field picks one of three looks, and its depth sets the left padding. Clicks go to
 * the viewer, which selects or folds the field, while hovering is noted in the tree, where the
 * next rendering reads it to light up the range. The index always counts all fields of the record,
 * not the rows shown.
 */
#include "app/protocol_viewer/view/field_row.h"

#include "app/protocol_viewer/model/field_texts.h"
#include "app/protocol_viewer/view/palette.h"
#include "app/protocol_viewer/view/side_pane.h"
#include "ui/foundation/fonts.h"
#include "ui/products/inspector_tooltip.h"

namespace app::protocol_viewer {

using namespace toolkit;

namespace {

constexpr float indent = 17;
// Estimated widths per letter, used to share out the room between value and type without measuring
// the text.
constexpr float value_letter_width = 8, type_letter_width = 6;

struct RowLook {
    Color rule, fill, name, value, type;
};

constexpr RowLook leaf{palette::rule, {}, rgb(0xaebfce), rgb(0x67ceff), rgb(0x56718a)};
constexpr RowLook branch{palette::rule, rgb(0x07121b), rgb(0xcce2f2), leaf.value, leaf.type};
// Has no fill of its own, since backdrop() paints the selection.
constexpr RowLook chosen{palette::pane_edge, {}, rgb(0xf1f8ff), rgb(0xbdeaff), rgb(0x7f9cb0)};
constexpr Color hovered_fill = rgba(0x164f7848), pressed_fill = rgba(0x1a79a5a0);
constexpr Color selection_fill = rgba(0x105f8a78), selection_edge = rgba(0x39baff8c);
constexpr Color guide = rgb(0x102c3d);
constexpr Color true_value = rgb(0x47d184), false_value = rgb(0x7d8fa8);
constexpr Color plain_range = rgb(0x4c657a), lit_range = rgb(0xa9b8cc);
constexpr Color toggle_edge = rgb(0x245c78), toggle_fill = rgb(0x091d2a), toggle_sign = rgb(0x62c7ee);
constexpr Color hovered_toggle_edge = rgb(0x57c8f5), hovered_toggle_fill = rgb(0x123247);

Element toggle(ProtocolViewer& viewer, std::size_t index)
{
    // A field without children still gets the empty box, so that names at the same depth line up.
    auto const box = div().id({"protocol-field-toggle", index}).size(14, 14).fixed();
    if (!viewer.tree.has_children(index))
        return box;
    auto const stroke = [] { return div().absolute().bg(toggle_sign); };
    // The horizontal stroke alone is a minus. A collapsed field adds the vertical one for a plus;
    // both have their middle at (6, 6).
    box.child(stroke().left(2).top(5).size(8, 2));
    if (viewer.tree.is_collapsed(index))
        box.child(stroke().left(5).top(2).size(2, 8));
    return box.border(1, toggle_edge)
        .bg(toggle_fill)
        .hover([](Refinement look) { look.bg(hovered_toggle_fill).border_color(hovered_toggle_edge); })
        .pressed([](Refinement look) { look.opacity(0.68f); })
        .on_click([viewer = &viewer, index](Event const& click) {
            // Without this, the click would go on to the row, which would select the field as
            // well.
            click.stop();
            viewer->toggle_field(index);
        });
}

Element name(std::string_view path)
{
    // Labels that begin with a bracket are set in the code font, other names in the font of the
    // interface.
    auto const label = field_display_label(path);
    return cut_line(label).max_w(190).fixed().font(label.starts_with('[') ? ui::fonts::code : ui::fonts::eurostile);
}

/// As wide as the first letters of the value, plus the room that the type leaves.
Element value(std::string_view shown, Color usual)
{
    // Counts bytes and stops at 12: "true" claims 32, and a value of 40 letters claims 96. What
    // exceeds the claim is shown only if there is room to grow.
    float const claimed = value_letter_width * static_cast<float>(std::min<std::size_t>(shown.size(), 12));
    auto const color = shown == "true" ? true_value : shown == "false" ? false_value : usual;
    return cut_line(shown).basis(claimed).grow().min_w(0).color(color);
}

/// In a narrow pane, the type is the first text to be cut off.
Element type(std::string_view label)
{
    // Free room is shared by weight, 1000 to the value's 1, so the type fills up first. It stops
    // at its estimated width, 36 for "uint32", and the value gets the rest. With a basis of 0, the
    // type has nothing to claim when room is short.
    constexpr float before_the_value = 1000;
    return text(label)
        .ellipsis()
        .clip()
        .font_size(10)
        .basis(0)
        .grow(before_the_value)
        .max_w(type_letter_width * static_cast<float>(label.size()));
}

/// The box behind a selected row, or else the line that connects a field with its parent.
Element backdrop(bool selected, float depth_offset)
{
    if (selected)
        return div()
            .absolute()
            .top(3)
            .bottom(3)
            .left(4)
            .right(4)
            .radius(3)
            .bg(selection_fill)
            .border(1, selection_edge);
    // Fields at the top level have no parent to connect to and get an empty element.
    return depth_offset > 0 ? div().absolute().top(0).bottom(0).left(depth_offset).w(1).bg(guide) : Element();
}

// The handlers hold the tree and an index, and look the field up when they run.
void listen(Element row, ProtocolViewer& viewer, std::size_t index)
{
    auto* const tree = &viewer.tree;
    row.on_click([viewer = &viewer, index] { viewer->select_field(index); })
        .on(Event::Move, [tree, index] { tree->hovered_field = index; })
        .on_hover([tree, index](bool entered) {
            if (entered)
                tree->hovered_field = index;
            else if (tree->hovered_field == index)
                tree->hovered_field.reset();
        })
        .tooltip([tree, index] {
            auto const& field = tree->fields()[index];
            return ui::InspectorTooltip{excerpt(field.path), field_explanation(field, tree->has_children(index))}
                .render();
        });
}

} // namespace

Element render_field_row(ProtocolViewer& viewer, std::size_t index)
{
    auto const& tree = viewer.tree;
    auto const& field = tree.fields()[index];
    bool const selected = index == tree.selected_index(), has_children = tree.has_children(index);
    // Selection wins over having children, so a selected branch looks like a selected leaf, apart
    // from its bolder name.
    auto const& look = selected ? chosen : has_children ? branch : leaf;
    // At depth 2 this is 34. The row's padding becomes 44, and the guide line stands at 34, below
    // the middle of the parent's toggle, which begins at 27 and is 14 wide.
    float const depth_offset = indent * static_cast<float>(field.depth);

    auto const row = div().id({"protocol-field", index}).h(field_row_height).row().items(Align::Center).gap(7);
    row.pad(0, 12, 0, 10 + depth_offset).border(0, 0, 1, 0, look.rule).bg(look.fill).cursor(Cursor::Hand);
    // A selected row gets no hover fill, which would mix with the selection behind it.
    if (!selected)
        row.hover([](Refinement hovered) { hovered.bg(hovered_fill); });
    row.pressed([](Refinement pressed) { pressed.bg(pressed_fill).opacity(0.92f); });
    listen(row, viewer, index);

    // The fixed minimum width and right alignment make the ranges of all rows end in one column.
    auto const range = text(range_text(field)).nowrap().min_w(96).fixed().text_align(Align::End).font_size(10);
    return row.font(ui::fonts::code)
        .font_size(12.5f)
        .child(backdrop(selected, depth_offset))
        .child(toggle(viewer, index))
        .child(name(field.path).weight(has_children ? 600 : 400).color(look.name))
        .child(value(field.value, look.value))
        .child(type(field.type_label).color(look.type))
        .child(range.color(selected || tree.hovered_field == index ? lit_range : plain_range));
}

} // namespace app::protocol_viewer

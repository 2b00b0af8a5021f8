/*
 * Composes the section headers, conversations and friends of the panel from a few shared helpers.
 * `list_row` sets the common layout, `clickable_row` adds the feedback for the pointer, and the
 * public functions fill in portraits, names and labels. Elements act as shared handles: a `const`
 * element still takes children, even after it has been put into its parent.
 */
#include "ui/products/social/rows.h"

#include "ui/foundation/fonts.h"
#include "ui/products/social/palette.h"

namespace ui::social {

using namespace toolkit;

namespace {

constexpr uint64_t most_on_a_badge = 99;

Element list_row(float height)
{
    return div().h(height).fixed().row().items(Align::Center).gap(10).pad_x(14);
}

// The callbacks run after this function has returned, so they capture the tint and the opacity by
// value.
Element clickable_row(float height, Color tint, float pressed_opacity)
{
    return list_row(height)
        .cursor(Cursor::Hand)
        .hover([tint](Refinement look) { look.bg(tint); })
        .pressed([pressed_opacity](Refinement look) { look.opacity(pressed_opacity); });
}

// Sets no typeface, so the label takes that of its parent. It keeps its size, which leaves it to
// the name cell beside it to give way.
Element label(std::string_view words, float size, Color color)
{
    return text(words).fixed().font_size(size).color(color);
}

Element unread_badge(uint64_t unread, Palette const& palette)
{
    // Counts above the limit show as the limit: 120 unread messages give "99".
    auto const digits = label(std::to_string(std::min(unread, most_on_a_badge)), 9.5f, palette.on_accent);
    // One digit fits the minimum width of 16, which with a radius of 8 makes a circle. Wider
    // digits stretch it into a pill.
    auto const badge = div().fixed().min_w(16).h(16).pad_x(4).row().center().radius(8).bg(palette.whispers.accent);
    return badge.child(digits.weight(fonts::bold));
}

} // namespace

Element section_header(ProductKind product, Section section, std::string_view count, bool collapsed)
{
    auto const& palette = palette_of(product);
    auto const& colors = section == Section::Whispers ? palette.whispers : palette.friends;
    auto const header = clickable_row(section_header_height, colors.tint, 0.64f).gap(8);
    header.child(label(collapsed ? "▸" : "▾", 9, colors.accent));
    header.child(label(section == Section::Whispers ? "WHISPERS" : "FRIENDS", 10, colors.accent).weight(fonts::bold));
    if (!count.empty())
        header.child(label(count, 10, palette.muted_text));
    // The rule takes whatever width the labels leave, with or without a count.
    return header.child(div().flex1().h(1).bg(colors.rule));
}

Element WhisperRow::render(ProductKind product) const
{
    auto const& palette = palette_of(product);
    auto const top_line = div().row().items(Align::Center).gap(8);
    top_line.child(name_cell(peer.name, unread > 0 ? palette.bright_text : palette.text));
    top_line.child(label(time, 9.5f, palette.muted_text));

    auto const texts = div().flex1().min_w(0).col().child(top_line);
    auto const row = clickable_row(whisper_row_height, palette.whispers.tint, 0.8f);
    row.child(row_portrait(peer.portrait, product)).child(texts);
    // A conversation that has been read ends here, with the name and time as its only line.
    if (unread == 0)
        return row;
    // `texts` is already in the row and still gains this second line. The wrapper sets the
    // typeface and cuts off a long message.
    texts.child(div().clip().nowrap().font(fonts::body).child(label(last_line, 11, palette.whispers.accent)));
    return row.bg(palette.whispers.tint).child(unread_badge(unread, palette));
}

Element friend_row(ProductKind product, Person const& person, bool online)
{
    auto const& palette = palette_of(product);
    auto const row = clickable_row(friend_row_heights[index_of(product)], palette.friends.tint, 0.82f);
    // Fading depends on `online` alone, while the dot below shows `person.presence`, so the caller
    // has to keep the two consistent.
    if (!online)
        row.opacity(0.45f).hover([](Refinement look) { look.opacity(0.7f); });
    return row.child(row_portrait(person.portrait, product))
        .child(name_cell(person.name, palette.text))
        .child(presence_dot(person.presence, product));
}

Element no_friends_row(ProductKind product)
{
    // As high as a friend's row, but built on `list_row`, so it does not react to the pointer.
    return list_row(friend_row_heights[index_of(product)])
        .font(fonts::body)
        .child(label("No Battle.net friends found.", 11.5f, palette_of(product).muted_text));
}

} // namespace ui::social

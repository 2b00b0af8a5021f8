/*
 * Turns a text into a row with one cell for each character; the two public functions differ only
 * in the container and the width of a space.
 */
#include "ui/products/letter_spacing.h"

#include "system/unicode.h"

namespace ui {

using namespace toolkit;

namespace {

constexpr float narrow_space = 2.5f;

Element spaced_row(Element row, std::string_view text, float gap, float space_width)
{
    row.row().gap(gap);
    // `next_character` moves `end` past one character, so a character of several bytes stays whole
    // in its cell.
    for (std::size_t end = 0; end < text.size();) {
        auto const begin = end;
        // The gaps on both sides still apply: a space of 2.5 with a gap of 3 parts two words by
        // 8.5.
        if (unicode::next_character(text, end) == U' ')
            row.child(div().w(space_width).fixed());
        else
            row.child(text.substr(begin, end - begin));
    }
    return row;
}

} // namespace

Element letter_spaced_label(std::string_view text, float gap, float space_width)
{
    return spaced_row(div(), text, gap, space_width);
}

Element letter_spaced_text(std::string_view text, float gap, Element container)
{
    return spaced_row(container, text, gap, narrow_space);
}

} // namespace ui

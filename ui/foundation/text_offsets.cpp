/*
 * Converts byte ranges of UTF-8 text to UTF-16 ranges and back, and fits text and offsets to what
 * the line can hold. Both ends of a range are converted separately, so a backwards range stays
 * backwards.
 */
#include "ui/foundation/text_offsets.h"

#include "system/unicode.h"

#include <algorithm>

namespace ui {

ByteRange floor_boundaries(std::string_view text, ByteRange range)
{
    return {unicode::floor_boundary(text, range.start), unicode::floor_boundary(text, range.end)};
}

std::string text_input::single_line(std::string_view text)
{
    std::string line(text);
    // Each byte is replaced by one space, so offsets into the text stay valid. NUL and the bytes
    // of non-ASCII characters are kept.
    std::ranges::replace_if(
        line, [](char byte) { return (byte > 0 && byte < ' ') || byte == '\x7f'; }, ' ');
    return line;
}

toolkit::Range text_input::utf16_range_from_bytes(std::string_view text, ByteRange range)
{
    return {unicode::utf16_offset(text, range.start), unicode::utf16_offset(text, range.end)};
}

ByteRange text_input::byte_range_from_utf16(std::string_view text, toolkit::Range range)
{
    return {unicode::byte_offset(text, range.begin), unicode::byte_offset(text, range.end)};
}

} // namespace ui

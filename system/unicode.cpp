/*
 * Answers questions about UTF-8 text: lengths, offsets, character classes, trimming, case and
 * boundaries. Most functions step through the text with `next_character`, which moves an offset
 * past one character at a time, so offsets stay at the starts of characters. Case mapping,
 * character properties and the search for graphemes and words come from ICU. The only lasting
 * state is one break iterator per thread and kind.
 */
#include "system/unicode.h"

#include <unicode/brkiter.h>
#include <unicode/bytestream.h>
#include <unicode/casemap.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <memory>

namespace unicode {
namespace {

using CaseMapping = void(char const* locale, std::uint32_t options, icu::StringPiece, icu::ByteSink&, icu::Edits*,
                         UErrorCode&);

// ICU's functions for lower and upper case share a signature, so the caller passes the one to
// apply. The sink appends the output to `mapped`, which may become longer or shorter than the
// input.
std::string map_case(std::string_view text, CaseMapping* map)
{
    std::string mapped;
    icu::StringByteSink<std::string> sink(&mapped);
    UErrorCode status = U_ZERO_ERROR;
    map("", 0, icu::StringPiece(text.data(), static_cast<int>(text.size())), sink, nullptr, status);
    return mapped;
}

/// Creating a break iterator takes far longer than using it, so each thread caches one.
template <auto Create>
icu::BreakIterator& breaker()
{
    UErrorCode status = U_ZERO_ERROR;
    // Each `Create` makes its own instance of this template, so the iterators for graphemes and
    // for words are cached apart. The reference belongs to the calling thread and must not be
    // passed to another.
    thread_local std::unique_ptr<icu::BreakIterator> const kept(Create(icu::Locale::getRoot(), status));
    return *kept;
}

std::vector<std::size_t> boundaries(std::string_view text, icu::BreakIterator& breaks)
{
    UErrorCode status = U_ZERO_ERROR;
    // Opening the text as UTF-8 makes the iterator report byte offsets, with no conversion to
    // UTF-16.
    icu::LocalUTextPointer const view(utext_openUTF8(nullptr, text.data(), std::ssize(text), &status));
    breaks.setText(view.getAlias(), status);
    std::vector<std::size_t> offsets;
    // The first boundary is 0 even in an empty text, so the result is never empty.
    for (auto at = breaks.first(); at != icu::BreakIterator::DONE; at = breaks.next())
        offsets.push_back(at);
    return offsets;
}

} // namespace

std::size_t character_count(std::string_view text)
{
    std::size_t count = 0;
    for (std::size_t offset = 0; offset < text.size(); ++count)
        next_character(text, offset);
    return count;
}

std::string_view first_characters(std::string_view text, std::size_t count)
{
    std::size_t offset = 0;
    // Stops at the end of the text if `count` is larger than the number of characters.
    for (; count > 0 && offset < text.size(); --count)
        next_character(text, offset);
    return text.substr(0, offset);
}

std::size_t floor_boundary(std::string_view text, std::size_t offset)
{
    if (offset >= text.size())
        return text.size();
    auto start = static_cast<std::int32_t>(offset);
    // The macro changes `start`: from a continuation byte it steps back to the lead byte, and
    // otherwise it leaves the offset alone. In "é🚀x" the rocket takes bytes 2 to 5, so offset 5
    // becomes 2.
    U8_SET_CP_START(reinterpret_cast<std::uint8_t const*>(text.data()), 0, start);
    return start;
}

std::size_t utf16_offset(std::string_view text, std::size_t byte_offset)
{
    std::size_t units = 0;
    // An offset inside a character counts that character whole. In "é🚀x", byte 3 lies in the
    // rocket, so the result is 1 + 2 = 3 units.
    for (std::size_t offset = 0; offset < std::min(byte_offset, text.size());)
        units += U16_LENGTH(next_character(text, offset));
    return units;
}

std::size_t byte_offset(std::string_view text, std::size_t utf16_offset)
{
    std::size_t offset = 0;
    // An offset between the two halves of a surrogate pair moves to the end of the character: unit
    // 2 of "é🚀x" gives byte 6.
    for (std::size_t units = 0; units < utf16_offset && offset < text.size();)
        units += U16_LENGTH(next_character(text, offset));
    return offset;
}

bool is_white_space(char32_t character)
{
    return u_isUWhiteSpace(character);
}

bool is_alphanumeric(char32_t character)
{
    // The mask takes in all kinds of numbers, so "½" counts as well as the digits.
    return u_isUAlphabetic(character) || (U_GET_GC_MASK(character) & U_GC_N_MASK);
}

bool is_control(char32_t character)
{
    // Covers the control category alone. Invisible format characters such as the zero-width space
    // don't count.
    return u_charType(character) == U_CONTROL_CHAR;
}

bool stands_visibly(char32_t character)
{
    // The masks cover control, format, private, surrogate and unassigned characters and all
    // separators, from which the plain space is exempt.
    auto const invisible = (U_GET_GC_MASK(character) & (U_GC_C_MASK | U_GC_Z_MASK)) != 0 && character != ' ';
    return !invisible && !u_hasBinaryProperty(character, UCHAR_GRAPHEME_EXTEND);
}

std::string_view trim(std::string_view text)
{
    return trim_end(trim_start(text));
}

std::string_view trim_start(std::string_view text)
{
    // `size` must return to 0 each round, because the next character is read from the start of the
    // shortened text.
    for (std::size_t size = 0; !text.empty() && is_white_space(next_character(text, size)); size = 0)
        text.remove_prefix(size);
    return text;
}

std::string_view trim_end(std::string_view text)
{
    while (!text.empty()) {
        auto const last = floor_boundary(text, text.size() - 1);
        // Reading moves `offset`, a copy, so that `last` still marks where to cut.
        if (auto offset = last; !is_white_space(next_character(text, offset)))
            break;
        text = text.substr(0, last);
    }
    return text;
}

std::vector<std::string_view> split_white_space(std::string_view text)
{
    std::vector<std::string_view> pieces;
    for (text = trim_start(text); !text.empty();) {
        std::size_t end = 0;
        // `end` follows `offset` only after a character that isn't white space, so the piece stops
        // before the blank. The text was trimmed first, so each piece holds at least one character
        // and the outer loop advances.
        for (auto offset = end; offset < text.size() && !is_white_space(next_character(text, offset));)
            end = offset;
        pieces.push_back(text.substr(0, end));
        text = trim_start(text.substr(end));
    }
    return pieces;
}

std::string to_lower(std::string_view text)
{
    return map_case(text, icu::CaseMap::utf8ToLower);
}

std::string to_upper(std::string_view text)
{
    return map_case(text, icu::CaseMap::utf8ToUpper);
}

std::vector<std::size_t> grapheme_boundaries(std::string_view text)
{
    return boundaries(text, breaker<icu::BreakIterator::createCharacterInstance>());
}

std::vector<Segment> word_segments(std::string_view text)
{
    auto const offsets = boundaries(text, breaker<icu::BreakIterator::createWordInstance>());
    std::vector<Segment> segments;
    // Each pair of neighbouring boundaries is a segment. An empty text has the single boundary 0
    // and so gives none.
    for (std::size_t i = 1; i < offsets.size(); ++i) {
        auto const piece = characters(text.substr(offsets[i - 1], offsets[i] - offsets[i - 1]));
        segments.push_back({offsets[i - 1], offsets[i], std::ranges::any_of(piece, is_alphanumeric)});
    }
    return segments;
}

} // namespace unicode

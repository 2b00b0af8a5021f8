#include "system/unicode.h"

#include <unicode/brkiter.h>
#include <unicode/bytestream.h>
#include <unicode/casemap.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <cstring>
#include <memory>

namespace unicode {
namespace {

constexpr char32_t replacement = U'\uFFFD';

/// Negative for a broken sequence.
UChar32 decode(std::string_view text, std::size_t& offset)
{
    UChar32 character = 0;
    U8_NEXT(reinterpret_cast<std::uint8_t const*>(text.data()), offset, text.size(), character);
    return character;
}

/// Most texts are nothing else, so it looks at eight bytes at a time. The last eight may overlap those before.
bool is_ascii(std::string_view text)
{
    constexpr std::uint64_t high_bits = 0x8080'8080'8080'8080;
    constexpr auto word_size = sizeof high_bits;
    if (text.size() < word_size)
        return std::ranges::all_of(text, [](unsigned char byte) { return byte < 0x80; });

    auto const word_at = [&](std::size_t offset) {
        std::uint64_t word;
        std::memcpy(&word, text.data() + offset, word_size);
        return word;
    };
    auto const last = text.size() - word_size;
    auto seen = word_at(last);
    for (std::size_t offset = 0; offset < last; offset += word_size)
        seen |= word_at(offset);
    return (seen & high_bits) == 0;
}

using CaseMapping = void(char const* locale, std::uint32_t options, icu::StringPiece, icu::ByteSink&, icu::Edits*,
                         UErrorCode&);

std::string map_case(std::string_view text, CaseMapping* map)
{
    std::string mapped;
    icu::StringByteSink<std::string> sink(&mapped);
    UErrorCode status = U_ZERO_ERROR;
    map("", 0, icu::StringPiece(text.data(), static_cast<int>(text.size())), sink, nullptr, status);
    return mapped;
}

/// Making one takes far longer than using it, so each thread keeps its own.
template <auto Create>
icu::BreakIterator& breaker()
{
    UErrorCode status = U_ZERO_ERROR;
    thread_local std::unique_ptr<icu::BreakIterator> const kept(Create(icu::Locale::getRoot(), status));
    return *kept;
}

std::vector<std::size_t> boundaries(std::string_view text, icu::BreakIterator& breaks)
{
    UErrorCode status = U_ZERO_ERROR;
    icu::LocalUTextPointer const view(utext_openUTF8(nullptr, text.data(), std::ssize(text), &status));
    breaks.setText(view.getAlias(), status);
    std::vector<std::size_t> offsets;
    for (auto at = breaks.first(); at != icu::BreakIterator::DONE; at = breaks.next())
        offsets.push_back(at);
    return offsets;
}

} // namespace

bool is_valid(std::string_view text)
{
    if (is_ascii(text))
        return true;
    for (std::size_t offset = 0; offset < text.size();)
        if (decode(text, offset) < 0)
            return false;
    return true;
}

std::string repaired(std::string_view text)
{
    if (is_valid(text))
        return std::string(text);
    std::string sound;
    for (auto const character : characters(text))
        sound += encode(character);
    return sound;
}

char32_t next_character(std::string_view text, std::size_t& offset)
{
    auto const character = decode(text, offset);
    return character < 0 ? replacement : character;
}

std::u32string characters(std::string_view text)
{
    std::u32string all;
    for (std::size_t offset = 0; offset < text.size();)
        all += next_character(text, offset);
    return all;
}

std::string encode(char32_t character)
{
    if (character > UCHAR_MAX_VALUE || U_IS_SURROGATE(character))
        character = replacement;
    char bytes[U8_MAX_LENGTH];
    std::size_t size = 0;
    U8_APPEND_UNSAFE(bytes, size, character);
    return {bytes, size};
}

std::size_t character_count(std::string_view text)
{
    std::size_t count = 0;
    for (std::size_t offset = 0; offset < text.size(); ++count)
        decode(text, offset);
    return count;
}

std::string_view first_characters(std::string_view text, std::size_t count)
{
    std::size_t offset = 0;
    for (; count > 0 && offset < text.size(); --count)
        decode(text, offset);
    return text.substr(0, offset);
}

std::size_t floor_boundary(std::string_view text, std::size_t offset)
{
    if (offset >= text.size())
        return text.size();
    auto start = static_cast<std::int32_t>(offset);
    U8_SET_CP_START(reinterpret_cast<std::uint8_t const*>(text.data()), 0, start);
    return start;
}

std::size_t utf16_offset(std::string_view text, std::size_t byte_offset)
{
    std::size_t units = 0;
    for (std::size_t offset = 0; offset < std::min(byte_offset, text.size());)
        units += U16_LENGTH(next_character(text, offset));
    return units;
}

std::size_t byte_offset(std::string_view text, std::size_t utf16_offset)
{
    std::size_t offset = 0;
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
    return u_isUAlphabetic(character) || (U_GET_GC_MASK(character) & U_GC_N_MASK);
}

bool is_control(char32_t character)
{
    return u_charType(character) == U_CONTROL_CHAR;
}

bool stands_visibly(char32_t character)
{
    auto const invisible = (U_GET_GC_MASK(character) & (U_GC_C_MASK | U_GC_Z_MASK)) != 0 && character != ' ';
    return !invisible && !u_hasBinaryProperty(character, UCHAR_GRAPHEME_EXTEND);
}

std::string_view trim(std::string_view text)
{
    return trim_end(trim_start(text));
}

std::string_view trim_start(std::string_view text)
{
    for (std::size_t size = 0; !text.empty() && is_white_space(next_character(text, size)); size = 0)
        text.remove_prefix(size);
    return text;
}

std::string_view trim_end(std::string_view text)
{
    while (!text.empty()) {
        auto const last = floor_boundary(text, text.size() - 1);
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
    for (std::size_t i = 1; i < offsets.size(); ++i) {
        auto const piece = characters(text.substr(offsets[i - 1], offsets[i] - offsets[i - 1]));
        segments.push_back({offsets[i - 1], offsets[i], std::ranges::any_of(piece, is_alphanumeric)});
    }
    return segments;
}

} // namespace unicode

// The functions of unicode.h that need no ICU library. Their own file keeps the launcher from loading that library.
#include "system/unicode.h"

#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <cstring>

namespace unicode {
namespace {

constexpr char32_t replacement = U'\uFFFD';

/// Returns a negative value for an invalid sequence.
UChar32 decode(std::string_view text, std::size_t& offset)
{
    UChar32 character = 0;
    U8_NEXT(reinterpret_cast<std::uint8_t const*>(text.data()), offset, text.size(), character);
    return character;
}

/// Checks eight bytes at a time, since most texts are ASCII. The last eight may overlap the previous ones.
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

} // namespace unicode

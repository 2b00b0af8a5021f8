#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

/// People's texts, in UTF-8. Offsets count bytes. Bytes that are no UTF-8 read as U+FFFD and never stop anything.
namespace unicode {

bool is_valid(std::string_view);
/// With U+FFFD in the place of each broken sequence.
std::string repaired(std::string_view);

/// The character at `offset`, which lies inside the text and is moved past it.
char32_t next_character(std::string_view, std::size_t& offset);
std::u32string characters(std::string_view);
std::string encode(char32_t);
std::size_t character_count(std::string_view);
std::string_view first_characters(std::string_view, std::size_t count);
/// The nearest start of a character at or before `offset`; the end for an offset beyond it.
std::size_t floor_boundary(std::string_view, std::size_t offset);

/// Between byte offsets and the UTF-16 units that input methods count in. Both stop at the end.
std::size_t utf16_offset(std::string_view, std::size_t byte_offset);
std::size_t byte_offset(std::string_view, std::size_t utf16_offset);

bool is_white_space(char32_t);
bool is_alphanumeric(char32_t);
bool is_control(char32_t);
/// Shows as something of its own: neither invisible, nor unassigned, nor a mark that joins the character before it.
bool stands_visibly(char32_t);

std::string_view trim(std::string_view);
std::string_view trim_start(std::string_view);
std::string_view trim_end(std::string_view);
/// The stretches between white space; none is empty.
std::vector<std::string_view> split_white_space(std::string_view);

/// Full case mapping, the same in every language: "ß" becomes "SS".
std::string to_lower(std::string_view);
std::string to_upper(std::string_view);

/// Where each character, as a reader sees one, begins, and the end of the text.
std::vector<std::size_t> grapheme_boundaries(std::string_view);

/// A word, or what stands between two.
struct Segment {
    std::size_t begin;
    std::size_t end;
    bool is_word; ///< Holds a letter or a digit.

    bool operator==(Segment const&) const = default;
};

/// The whole text, cut at word boundaries.
std::vector<Segment> word_segments(std::string_view);

} // namespace unicode

#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

/// For texts that people write, in UTF-8. Offsets count bytes. Invalid UTF-8 reads as U+FFFD and is never an error.
namespace unicode {

bool is_valid(std::string_view);
/// Replaces each invalid sequence by U+FFFD.
std::string repaired(std::string_view);

/// Returns the character at `offset`, which must be inside the text, and moves `offset` past the character.
char32_t next_character(std::string_view, std::size_t& offset);
std::u32string characters(std::string_view);
std::string encode(char32_t);
std::size_t character_count(std::string_view);
std::string_view first_characters(std::string_view, std::size_t count);
/// The nearest start of a character at or before `offset`, or the end of the text if `offset` is beyond it.
std::size_t floor_boundary(std::string_view, std::size_t offset);

/// Convert between byte offsets and the UTF-16 offsets of input methods. Offsets beyond the end become the end.
std::size_t utf16_offset(std::string_view, std::size_t byte_offset);
std::size_t byte_offset(std::string_view, std::size_t utf16_offset);

bool is_white_space(char32_t);
bool is_alphanumeric(char32_t);
bool is_control(char32_t);
/// Whether the character is visible by itself: neither invisible, nor unassigned, nor a combining mark.
bool stands_visibly(char32_t);

std::string_view trim(std::string_view);
std::string_view trim_start(std::string_view);
std::string_view trim_end(std::string_view);
/// The pieces between white space; none is empty.
std::vector<std::string_view> split_white_space(std::string_view);

/// Full case mapping, the same in every language: "ß" becomes "SS".
std::string to_lower(std::string_view);
std::string to_upper(std::string_view);

/// The offsets at which graphemes (characters as a reader sees them) begin, and the end of the text.
std::vector<std::size_t> grapheme_boundaries(std::string_view);

/// A word, or the text between two words.
struct Segment {
    std::size_t begin;
    std::size_t end;
    bool is_word; ///< Holds a letter or a digit.

    bool operator==(Segment const&) const = default;
};

/// The whole text, cut at word boundaries.
std::vector<Segment> word_segments(std::string_view);

} // namespace unicode

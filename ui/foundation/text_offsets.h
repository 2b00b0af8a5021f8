#pragma once

#include "toolkit/input_method.h"

#include <cstddef>
#include <string>
#include <string_view>

namespace ui {

/// The bytes of a UTF-8 text from `start` up to `end`.
struct ByteRange {
    size_t start = 0, end = 0;

    constexpr bool empty() const { return start >= end; }
    constexpr bool contains(size_t offset) const { return start <= offset && offset < end; }
    std::string_view of(std::string_view text) const { return text.substr(start, end - start); }
    bool operator==(ByteRange const&) const = default;
};

/// Limits both ends to the text, and moves each back to the start of its character.
ByteRange floor_boundaries(std::string_view text, ByteRange);

namespace text_input {

/// Replaces control characters such as line breaks with spaces: the classic games' services refuse them.
std::string single_line(std::string_view);

// Input methods count in UTF-16 units.
toolkit::Range utf16_range_from_bytes(std::string_view text, ByteRange);
ByteRange byte_range_from_utf16(std::string_view text, toolkit::Range);

} // namespace text_input
} // namespace ui

#pragma once
#include "core/error.h"
#include "system/unicode.h"

#include <cstddef>
#include <cstdint>
#include <limits>
#include <string_view>

/// The formats of numbers, texts and lists in records whose layout is written by hand.
namespace sc2::layout {

/// An unsigned number of a fixed width. A signed member is sent as its distance from the smallest value.
struct NumberForm {
    unsigned bits;
    /// The type label in traces.
    std::string_view label;
    /// For a boolean whose bit is set when the value is false.
    bool inverted = false;
};

constexpr NumberForm boolean{1, "bool"};
constexpr NumberForm inverted_boolean{1, "bool (inverted)", true};
constexpr NumberForm optional_flag{1, "optional flag"};
constexpr NumberForm wire_flag{1, "wire flag"};
constexpr NumberForm uint3{3, "uint3"};
constexpr NumberForm uint4{4, "uint4"};
constexpr NumberForm uint8{8, "uint8"};
constexpr NumberForm uint16{16, "uint16"};
constexpr NumberForm uint32{32, "uint32"};
constexpr NumberForm uint64{64, "uint64"};
constexpr NumberForm int32{32, "int32"};
constexpr NumberForm fourcc{32, "fourcc"};

constexpr NumberForm choice_selector(unsigned bits)
{
    return {bits, "choice selector"};
}

/// Bits that look like a layout selector, although all their values have the same layout.
constexpr NumberForm obfuscation_selector(unsigned bits)
{
    return {bits, "obfuscation selector"};
}

constexpr NumberForm reserved(unsigned bits)
{
    return {bits, "reserved bits"};
}

/// A byte count, then UTF-8 from the next byte boundary on.
struct TextForm {
    unsigned length_bits;
    std::size_t max_characters;
    /// This minimum is subtracted from the count that is sent.
    std::size_t min_bytes = 0;
    std::string_view label = "string";

    constexpr std::size_t max_bytes() const { return 4 * max_characters; }

    CoreResult<void> check_length(std::size_t bytes) const
    {
        if (bytes > max_bytes())
            return fail(CoreError::Native, "generated native string is too long");
        return {};
    }

    CoreResult<void> check_content(std::string_view text) const
    {
        if (!unicode::is_valid(text))
            return fail(CoreError::Native, "generated native string is not UTF-8");
        if (text.size() > max_characters && unicode::character_count(text) > max_characters)
            return fail(CoreError::Native, "generated native string has too many characters");
        return {};
    }
};

constexpr TextForm chat_line_text{.length_bits = 10, .max_characters = 255};
constexpr TextForm literal_channel_name{.length_bits = 7, .max_characters = 31, .label = "utf8"};
constexpr TextForm toon_name_text{.length_bits = 7, .max_characters = 25, .min_bytes = 2};
constexpr TextForm long_text{.length_bits = 13, .max_characters = 1024};

/// A count, then that many elements.
struct ListForm {
    unsigned count_bits;
    std::size_t max_count = std::numeric_limits<std::size_t>::max();
    /// The error for a count above `max_count`.
    std::string_view too_many;
    /// This minimum is subtracted from the count that is sent.
    std::size_t min_count = 0;
    /// The labels in traces. An empty label means that there is no entry.
    std::string_view label = "array";
    std::string_view count_label = "array length";
    unsigned element_levels = 1;
};

} // namespace sc2::layout

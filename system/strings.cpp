/*
 * Handles ASCII-minded text: changing case, trimming, splitting, replacing, and printing numbers
 * and quoted strings. The functions share no state. Those that return views point into the
 * caller's text, which must outlive them, while the others build new strings. The debug form of a
 * number starts from the plain form and falls back to an exponent for very large or small values.
 */
#include "system/strings.h"

#include "system/unicode.h"

#include <fmt/core.h>

#include <algorithm>
#include <array>
#include <cmath>

namespace strings {
namespace {

template <class Float>
std::string shortest_text(Float value)
{
    // Without this check `std::to_chars` would write "nan", or "-nan" if the sign bit is set.
    if (std::isnan(value))
        return "NaN";
    std::array<char, 400> digits; // The smallest double has 324 decimal places.
    auto const end = std::to_chars(digits.data(), digits.data() + digits.size(), value, std::chars_format::fixed).ptr;
    return {digits.data(), end};
}

} // namespace

std::string ascii_lower(std::string_view text)
{
    std::string lower(text);
    for (auto& c : lower)
        c = ascii_lower(c);
    return lower;
}

std::string ascii_upper(std::string_view text)
{
    std::string upper(text);
    for (auto& c : upper)
        if (c >= 'a' && c <= 'z')
            c = static_cast<char>(c - 'a' + 'A');
    return upper;
}

bool equal_ignoring_ascii_case(std::string_view a, std::string_view b)
{
    // Texts of different lengths are unequal, since the comparison covers both ranges to their
    // ends.
    return std::ranges::equal(a, b, [](char x, char y) { return ascii_lower(x) == ascii_lower(y); });
}

std::string_view trim_ascii(std::string_view text)
{
    constexpr std::string_view blanks = " \t\r\n\f";
    auto const first = text.find_first_not_of(blanks);
    if (first == text.npos)
        return {};
    return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

std::vector<std::string_view> split(std::string_view text, char separator)
{
    std::vector<std::string_view> pieces;
    // Each round drops the piece and its separator, so "a,,b" gives "a", "" and "b", and the rest
    // after the last separator is added below.
    for (auto at = text.find(separator); at != text.npos; at = text.find(separator)) {
        pieces.push_back(text.substr(0, at));
        text.remove_prefix(at + 1);
    }
    pieces.push_back(text);
    return pieces;
}

std::string replace_all(std::string_view text, std::string_view from, std::string_view to)
{
    std::string replaced;
    // An empty `from` would be found at offset 0 forever, so it leaves the text unchanged.
    // Inserted text isn't searched again: replacing "aa" by "a" in "aaa" gives "aa".
    for (auto at = text.find(from); !from.empty() && at != text.npos; at = text.find(from)) {
        replaced.append(text.substr(0, at)).append(to);
        text.remove_prefix(at + from.size());
    }
    return replaced.append(text);
}

std::string float_text(double value)
{
    return shortest_text(value);
}

std::string float_text(float value)
{
    return shortest_text(value);
}

std::string float_debug_text(double value)
{
    auto const magnitude = std::abs(value);
    if (!std::isfinite(value))
        return float_text(value);
    // Within this range the plain digits stay short. A whole number gets ".0", so 3 prints as
    // "3.0", while 0.1 stays as it is.
    if (magnitude == 0 || (magnitude >= 1e-4 && magnitude < 1e16))
        return float_text(value) + (value == std::trunc(value) ? ".0" : "");
    auto const scientific = fmt::format("{}", value);
    // Drops the plus sign and the padding zero of the exponent: "1e+16" becomes "1e16" and
    // "2.5e-07" becomes "2.5e-7".
    return replace_all(replace_all(scientific, "e+", "e"), "e-0", "e-");
}

std::string quoted(std::string_view text)
{
    std::string out = "\"";
    for (auto const c : unicode::characters(text)) {
        switch (c) {
        case '"': out += "\\\""; break;
        case '\\': out += "\\\\"; break;
        case '\n': out += "\\n"; break;
        case '\r': out += "\\r"; break;
        case '\t': out += "\\t"; break;
        case '\0': out += "\\0"; break;
        default:
            out += unicode::stands_visibly(c) ? unicode::encode(c) : fmt::format("\\u{{{:x}}}", static_cast<int>(c));
        }
    }
    return out + '"';
}

} // namespace strings

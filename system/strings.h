#pragma once

#include <charconv>
#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// For texts of protocols and files, where only ASCII characters have a meaning. For user texts, see `unicode.h`.
namespace strings {

constexpr char ascii_lower(char c)
{
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
}

std::string ascii_lower(std::string_view);
std::string ascii_upper(std::string_view);
bool equal_ignoring_ascii_case(std::string_view, std::string_view);

/// Without blanks, tabs and line breaks at either end.
std::string_view trim_ascii(std::string_view);

/// Returns all pieces, including empty ones. There is always at least one piece.
std::vector<std::string_view> split(std::string_view, char separator);

template <class Texts>
std::string join(Texts const& texts, std::string_view separator)
{
    std::string joined;
    std::string_view before;
    for (auto const& text : texts) {
        joined.append(before).append(text);
        before = separator;
    }
    return joined;
}

std::string replace_all(std::string_view text, std::string_view from, std::string_view to);

/// Parses the whole text. Returns nothing if it isn't a number or doesn't fit.
template <std::integral T>
std::optional<T> parse_integer(std::string_view text, int base = 10)
{
    T value{};
    auto const* const end = text.data() + text.size();
    auto const [stop, error] = std::from_chars(text.data(), end, value, base);
    if (error != std::errc{} || stop != end)
        return std::nullopt;
    return value;
}

/// The shortest digits that read back as the same number, without an exponent: "0.1", "3", "-0", "inf", "NaN".
std::string float_text(double);
std::string float_text(float);

/// For debug output, where the number must not look like an integer: "3.0", "0.1", "1e16", "2.5e-7".
std::string float_debug_text(double);

/// The text in double quotes, with quotes, backslashes and invisible characters escaped, for debug output.
std::string quoted(std::string_view);

} // namespace strings

#include "core/safe_text.h"

#include "system/unicode.h"

namespace {

bool is_line_break_or_tab(char32_t character)
{
    return (character >= U'\t' && character <= U'\r') || character == U'\x85' || character == U'\u2028' ||
           character == U'\u2029';
}

} // namespace

std::string safe_text(std::string_view text)
{
    std::string safe;
    for (std::size_t at = 0; at < text.size() && safe.size() < longest_text;) {
        auto const character = unicode::next_character(text, at);
        if (is_line_break_or_tab(character))
            safe += ' ';
        else if (!unicode::is_control(character))
            safe += unicode::encode(character);
    }
    safe.resize(unicode::floor_boundary(safe, longest_text));
    return safe;
}

std::optional<std::string> safe_optional_text(std::optional<std::string> const& text)
{
    auto safe = text ? safe_text(*text) : "";
    return safe.empty() ? std::nullopt : std::optional(std::move(safe));
}

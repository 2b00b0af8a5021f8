#pragma once
#include "system/strings.h"

#include <concepts>
#include <optional>
#include <string_view>

namespace strings {

/// Digits with at most a "+" before them, as catalogs, links and settings write their numbers.
template <std::unsigned_integral T>
std::optional<T> parse_decimal(std::string_view text)
{
    if (text.starts_with('+'))
        text.remove_prefix(1);
    return parse_integer<T>(text);
}

} // namespace strings

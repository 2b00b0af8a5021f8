#pragma once
#include "system/strings.h"

#include <concepts>
#include <optional>
#include <string_view>

namespace strings {

/// Parses digits with an optional leading "+", the number format of catalogs, links and settings.
template <std::unsigned_integral T>
std::optional<T> parse_decimal(std::string_view text)
{
    if (text.starts_with('+'))
        text.remove_prefix(1);
    return parse_integer<T>(text);
}

} // namespace strings

#pragma once

#include "system/strings.h"

namespace sc2::chat {

/// Digits with at most a "+" before them, as catalogs, lobby links and settings write their numbers.
template <std::unsigned_integral T>
std::optional<T> parse_decimal(std::string_view text)
{
    if (text.starts_with('+'))
        text.remove_prefix(1);
    return strings::parse_integer<T>(text);
}

} // namespace sc2::chat

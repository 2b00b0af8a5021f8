/*
 * Writes 128-bit integers as decimal text with fmt, which supports them directly.
 */
#include "system/int128.h"

#include <fmt/core.h>

std::string decimal_text(Int128 value)
{
    return fmt::format("{}", value);
}

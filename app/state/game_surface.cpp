/*
 * Counts the characters left after trimming, so blanks around a message don't use up the limit;
 * without a limit, no message is too long.
 */
#include "app/state/game_surface.h"

#include "system/unicode.h"

#include <fmt/core.h>

namespace app {

std::optional<std::string> GameSurface::complaint_about_length(std::string_view message) const
{
    if (!longest_line || unicode::character_count(unicode::trim(message)) <= *longest_line)
        return std::nullopt;
    return fmt::format("Messages can have at most {} characters.", *longest_line);
}

} // namespace app

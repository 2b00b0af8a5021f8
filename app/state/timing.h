#pragma once

#include "system/clock.h"

#include <optional>

namespace app {

/// Whether a deadline is set and has been reached.
inline bool is_due(std::optional<Instant> const& deadline, Instant now)
{
    return deadline && now >= *deadline;
}

/// Returns the earliest deadline of all items, if any has one.
template <class Items>
std::optional<Instant> earliest(Items const& items, auto deadline_of)
{
    std::optional<Instant> first;
    for (auto const& item : items)
        if (std::optional<Instant> const deadline = deadline_of(item); deadline && (!first || *deadline < *first))
            first = deadline;
    return first;
}

/// Returns whether an animation is still running. Resets `started` once the animation has ended.
inline bool runs_on(std::optional<Instant>& started, Duration length, Instant now)
{
    if (started && now - *started >= length)
        started.reset();
    return started.has_value();
}

/// Returns whether an animation with a member `started` is still running. Resets `motion` once the animation has ended.
template <class Motion>
bool runs_on(std::optional<Motion>& motion, Duration length, Instant now)
{
    if (motion && now - motion->started >= length)
        motion.reset();
    return motion.has_value();
}

/// The local time as a chat line shows it: "1:07 PM".
inline std::string format_chat_timestamp(WallTime time)
{
    return format_local_time(time, "%-I:%M %p");
}

} // namespace app

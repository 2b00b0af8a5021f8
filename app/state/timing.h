#pragma once

#include "system/clock.h"

#include <optional>

namespace app {

/// Whether a deadline is set and has been reached.
inline bool is_due(std::optional<Instant> const& deadline, Instant now)
{
    return deadline && now >= *deadline;
}

/// The first of the deadlines that the items have.
template <class Items>
std::optional<Instant> earliest(Items const& items, auto deadline_of)
{
    std::optional<Instant> first;
    for (auto const& item : items)
        if (std::optional<Instant> const deadline = deadline_of(item); deadline && (!first || *deadline < *first))
            first = deadline;
    return first;
}

/// Whether a motion is still running. One whose time is up is forgotten.
inline bool runs_on(std::optional<Instant>& started, Duration length, Instant now)
{
    if (started && now - *started >= length)
        started.reset();
    return started.has_value();
}

/// The same for a record that tells when it `started`.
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

#pragma once
#include "system/clock.h"

namespace session {

/// A periodic task. If it is late by several intervals, it runs only once, and the next interval starts at that time.
struct Chore {
    Duration interval;
    Instant due;

    bool take_turn(Instant now)
    {
        if (now < due)
            return false;
        due = now + interval;
        return true;
    }
};

} // namespace session

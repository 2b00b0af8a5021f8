#pragma once
#include "system/clock.h"

namespace session {

/// When something is next due. However late it is, it is done once, and the interval counts from then.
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

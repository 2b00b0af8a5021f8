#pragma once

#include "toolkit/application.h"

namespace app {

/// Follows the toolkit's clock. The time of day starts at 19:00 UTC.
struct DesktopClock : Clock {
    Instant now() const override { return toolkit::now(); }
    WallTime wall() const override { return WallTime{19h} + (now() - started); }

    Instant const started = toolkit::now();
};

} // namespace app

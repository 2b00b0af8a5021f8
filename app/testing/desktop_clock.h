#pragma once

#include "toolkit/application.h"

namespace app {

/// Goes by the toolkit's time, from seven in the evening, UTC.
struct DesktopClock : Clock {
    Instant now() const override { return toolkit::now(); }
    WallTime wall() const override { return WallTime{19h} + (now() - started); }

    Instant const started = toolkit::now();
};

} // namespace app

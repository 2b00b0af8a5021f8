#pragma once

#include "system/environment.h"

#include <vector>

namespace app {

/// Options read from environment variables at startup. A switch is on if its variable exists, whatever the value.
struct LaunchSwitches {
    // Each of these makes the client a design preview: sample data, and no network.
    bool preview_toast = false;
    bool preview_update = false;
    bool preview_join = false;
    bool preview_games = false;
    bool preview_picker = false;
    bool preview_modal = false;
    bool preview_scr_social = false;

    bool preview_enter = false;
    bool legacy_connect = false;
    bool reduced_motion = false;
    /// The program codes of the games to show as owned.
    std::optional<std::vector<std::string>> preview_owned;

    bool live_mode = true; ///< False in a design preview.

    static LaunchSwitches read(Environment const&);
};

} // namespace app

#pragma once

#include "app/state/game_surface.h"

namespace app {

/// Ends a tab's closing, gives up joins, sends a delayed search, shows waiting rosters and drops answered invitations.
std::span<Deadline const> sc2_deadlines();

} // namespace app

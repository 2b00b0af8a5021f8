#pragma once

#include "app/state/game_surface.h"

namespace app {

/// The deadlines of closing tabs, unanswered joins, group searches, waiting rosters and answered invitations.
std::span<Deadline const> sc2_deadlines();

} // namespace app

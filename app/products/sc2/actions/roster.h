#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

// Keeping the StarCraft II member lists up to date.

namespace app {

/// Must be called after every change of members, friends or conversations. Rebuilds the roster of `changed`, or all
/// rosters if the user's relations have changed.
void refresh_rosters(OmbrivantelView&, OpenChannel* changed = nullptr);

/// Applies the waiting member lists that are due.
void apply_due_rosters(OmbrivantelView&, Instant now);

void set_roster_filter(OmbrivantelView&, std::string const& text);

} // namespace app

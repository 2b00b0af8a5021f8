#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

// Keeping the StarCraft II member lists up to date.

namespace app {

/// To be called after any change of members, friends or conversations. Rebuilds the list of the conversation that has
/// `changed`, and all lists if the user's relations have.
void refresh_rosters(OmbrivantelView&, OpenChannel* changed = nullptr);

/// Shows the member lists that have waited long enough.
void apply_due_rosters(OmbrivantelView&, Instant now);

void set_roster_filter(OmbrivantelView&, std::string const& text);

} // namespace app

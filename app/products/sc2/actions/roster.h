#pragma once

#include "app/state/client_view.h"

// Keeping the StarCraft II member lists up to date, and what pointer and keys do to the selected tab's.

namespace app {

/// To be called after any change of members, friends or conversations. Rebuilds the list of the conversation that has
/// `changed`, and all lists if the user's relations have.
void refresh_rosters(OmbrivantelView&, OpenChannel* changed = nullptr);

/// Shows the member lists that have waited long enough.
void apply_due_rosters(OmbrivantelView&, Instant now);

void set_roster_filter(OmbrivantelView&, std::string const& text);
/// Empties the input too.
void clear_roster_filter(OmbrivantelView&);

/// Counts the members only, and scrolls to the one selected.
void select_roster_row(OmbrivantelView&, std::size_t index);
/// Stops at either end. With nobody selected, going up selects the last member and going down the first.
void move_roster_selection(OmbrivantelView&, std::ptrdiff_t step);
void clear_roster_selection(OmbrivantelView&);

/// Gives the keys to the roster: typing filters it.
void focus_roster(OmbrivantelView&, toolkit::Window&);
/// Takes the keys from composer and roster.
void drop_input_role(OmbrivantelView&, toolkit::Window&);

/// Of the whole column: it has the keys while the pointer is over it.
void on_roster_hover(OmbrivantelView&, toolkit::Window&, bool hovered);
/// The caller stops the click.
void on_roster_row_click(OmbrivantelView&, toolkit::Window&, std::uint32_t member_id);

} // namespace app

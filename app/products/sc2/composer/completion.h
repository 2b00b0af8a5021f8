#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

/// The StarCraft II composer.
namespace app::composer {

/// Takes in what the two inputs hold: stores the roster's filter, brings the popup up to date, and plans a search for
/// the group whose name is being typed.
void on_composer_text_changed(OmbrivantelView&);

/// Before each frame: `on_composer_text_changed`, and the popup comes and goes with the composer's focus.
void follow_inputs(OmbrivantelView&, toolkit::Window&);

/// Lets the popup fade. It stays away until the text changes.
void dismiss_popup(OmbrivantelView&);

/// Shows the popup again after a dismissal, on its first row.
void reopen_popup(OmbrivantelView&);

/// From the choice that is lit, round at either end.
void move_popup_row(OmbrivantelView&, int step);

} // namespace app::composer

#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

/// The StarCraft II composer.
namespace app::composer {

/// Applies the text of the composer and of the roster's filter: filters the roster, updates the popup, and schedules a
/// search for the group whose name is being typed.
void on_composer_text_changed(OmbrivantelView&);

/// Called before each frame and each key. Calls `on_composer_text_changed`, and shows the popup only while the composer
/// has focus.
void follow_inputs(OmbrivantelView&, toolkit::Window&);

/// Fades out the popup. It stays hidden until the text changes or the composer gets focus again.
void dismiss_popup(OmbrivantelView&);

/// Shows a dismissed popup again, with its first choice highlighted.
void reopen_popup(OmbrivantelView&);

/// Moves the highlight by `step` rows, and wraps around at both ends.
void move_popup_row(OmbrivantelView&, int step);

} // namespace app::composer

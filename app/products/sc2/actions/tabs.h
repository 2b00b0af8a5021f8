#pragma once

#include "app/state/client_view.h"

/// What the pointer does to the StarCraft II tab strip. Positions are those in `Sc2UiState::channels`.
namespace app::tabs {

/// May be the start of a drag.
void on_tab_press(OmbrivantelView&, std::size_t position, float pointer_x);
void on_tab_click(OmbrivantelView&, std::size_t position);
/// One tab closes at a time.
void on_tab_close(OmbrivantelView&, std::size_t position);
/// Moves the dragged tab. If the pointer has hardly moved, it was a click.
void on_tab_drop(OmbrivantelView&);

} // namespace app::tabs

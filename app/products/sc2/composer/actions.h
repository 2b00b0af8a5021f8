#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

namespace app::composer {

/// Enter without a popup: carries out the command, or sends the line. Returns false if that isn't possible now.
bool submit_composer(OmbrivantelView&, toolkit::Window&);

/// Enter or a click on a row of the popup: joins the channel, opens the whispers, or puts in the mention. Nothing
/// happens if it is no longer offered.
void apply_completion(OmbrivantelView&, toolkit::Window&, Choice);

/// Tab: writes the choice's name behind the command, or the first one's. A mention, and the row that creates a channel,
/// are applied.
void complete_text(OmbrivantelView&, toolkit::Window&, Choice);

/// Plain lines go to the selected tab again.
void leave_party_mode(OmbrivantelView&);

/// The "+" of the tab strip.
void prefill_join_command(OmbrivantelView&, toolkit::Window&);

} // namespace app::composer

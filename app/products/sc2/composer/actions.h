#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

namespace app::composer {

/// Enter without a highlighted row in the popup: runs the command or sends the line. Returns false if the line can't be
/// sent now.
bool submit_composer(OmbrivantelView&, toolkit::Window&);

/// Enter or a click on a row of the popup: joins the channel, opens the whisper conversation or inserts the mention.
/// Does nothing if the popup no longer lists the choice.
void apply_completion(OmbrivantelView&, toolkit::Window&, Choice);

/// Tab: writes the name of the choice, or else of the first row, after the command. A mention or the "Create channel"
/// row is applied instead, as by Enter.
void complete_text(OmbrivantelView&, toolkit::Window&, Choice);

/// Makes plain lines go to the selected tab again instead of the party.
void leave_party_mode(OmbrivantelView&);

/// The "+" button of the tab strip: begins a "/join " command.
void prefill_join_command(OmbrivantelView&, toolkit::Window&);

} // namespace app::composer

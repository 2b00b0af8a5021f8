#pragma once

#include "app/state/client_view.h"

namespace app::composer {

/// Enter without a popup: carries out the command, or sends the line. A line that can't be sent stays.
void submit_composer(OmbrivantelView&, toolkit::Window&);

/// Enter in the open whisper conversation. One that is too long stays, and a notice says so.
void submit_whisper(OmbrivantelView&);

/// Enter or a click on a row of the popup: joins the channel, opens the whispers, or puts in the mention.
void apply_completion(OmbrivantelView&, toolkit::Window&, std::size_t row);

/// Tab: writes the row's name behind the command. A mention, and the row that creates a channel, are applied.
void complete_text(OmbrivantelView&, toolkit::Window&, std::size_t row);

/// The "+" of the tab strip.
void prefill_join_command(OmbrivantelView&, toolkit::Window&);

/// Gives the keys to the composer.
void focus_composer(OmbrivantelView&, toolkit::Window&);

/// The composer has the keys while the pointer is over it, and keeps them for a popup.
void on_composer_hover(OmbrivantelView&, toolkit::Window&, bool hovered);
void on_composer_mouse_down(OmbrivantelView&, toolkit::Window&);

} // namespace app::composer

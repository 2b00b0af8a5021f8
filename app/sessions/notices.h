#pragma once

#include "app/state/client_view.h"

// The view holds one warning notice at a time. A new one ends the one before, as if the user had closed it.

namespace app {

void show_plain_notice(OmbrivantelView&, std::string title, std::string message);

/// Offers to reconnect. It takes the place of the game's connection modal.
void show_disconnect_warning(OmbrivantelView&, ProductKind, std::string message);

/// Tells why a StarCraft II tab has to go; the tab goes with the notice. Where no notice can be shown just now, the
/// tab goes at once and a line in the transcript tells why.
void show_channel_error(OmbrivantelView&, std::string message, TabId);

/// What CLOSE and Escape do. The notice of a lost connection stays: only reconnecting closes it.
void close_warning(OmbrivantelView&);

/// Ends the notice that has been closing. If it stood in the place of a disconnect warning, that comes back.
void finish_closing_warning(OmbrivantelView&);

/// Takes the notice away, and with a channel notice its tab.
void end_warning(OmbrivantelView&);

} // namespace app

#pragma once

#include "app/state/client_view.h"

// The view holds one warning notice at a time. A new one ends the one before, as if the user had closed it.

namespace app {

void show_plain_notice(OmbrivantelView&, std::string title, std::string message);
/// Tells why a tab has to go; the tab goes with the notice. Where no notice can be shown just now, the tab goes at
/// once and a line in the game's transcript tells why.
void show_channel_error(OmbrivantelView&, std::string message, WarningNotice::Tab);
/// The tab has been joined after all.
void withdraw_channel_error(OmbrivantelView&, ProductKind, std::uint64_t tab_id);

/// What CLOSE and Escape do.
void close_warning(OmbrivantelView&);
/// Takes the notice away, and with a channel notice its tab.
void end_warning(OmbrivantelView&);

} // namespace app

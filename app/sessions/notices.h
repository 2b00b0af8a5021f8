#pragma once

#include "app/state/client_view.h"

// One warning notice shows at a time. A plain one takes the place of another, but none about a channel goes untold:
// they wait in line.

namespace app {

void show_plain_notice(OmbrivantelView&, std::string title, std::string message);
/// In the game's transcript, or as a plain notice if the game is shown without one.
void show_status_line(OmbrivantelView&, ProductKind, std::string text);
/// Tells why a tab has to go; the tab goes with the notice. Where no notice can be shown just now, the tab goes at
/// once and a line in the game's transcript tells why.
void show_channel_error(OmbrivantelView&, std::string message, WarningNotice::Tab);
/// The tab has been joined after all.
void withdraw_channel_error(OmbrivantelView&, ProductKind, std::uint64_t tab_id);

/// What CLOSE and Escape do. A channel notice's tab goes at once, since the user may be typing on already.
void close_warning(OmbrivantelView&);
/// Takes the notice away. The next in line takes its place.
void end_warning(OmbrivantelView&);

} // namespace app

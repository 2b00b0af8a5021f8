#pragma once

#include "app/state/client_view.h"

// Only one warning notice is shown at a time. A plain notice replaces another plain one. If either is about a channel,
// the new notice is queued instead.

namespace app {

void show_plain_notice(OmbrivantelView&, std::string title, std::string message);
/// Adds a line to the game's transcript. Without a transcript, shows a plain notice if the game is on screen.
void show_status_line(OmbrivantelView&, ProductKind, std::string text);
/// Shows why a channel's tab must be removed, and removes the tab when the notice closes. If no notice can be shown
/// now, removes the tab at once and writes the reason into the game's transcript.
void show_channel_error(OmbrivantelView&, std::string message, WarningNotice::Tab);
/// Drops the error notice of a tab whose channel has been joined after all.
void withdraw_channel_error(OmbrivantelView&, ProductKind, std::uint64_t tab_id);

/// Closes the notice, as CLOSE and Escape do. Removes a channel notice's tab before the closing animation, since the
/// user may type during the animation.
void close_warning(OmbrivantelView&);
/// Removes the notice and shows the next one in the queue.
void end_warning(OmbrivantelView&);

} // namespace app

#pragma once

#include "app/state/client_view.h"

#include <functional>

// What the user types goes to the open whisper conversation, or else to the composer.
//
// The composer's lines are for the audience that the user picked last: by a tab, by a command, or by Enter or a click
// on the composer, which picks the channel in view. If another channel comes into view, or the user turns to a person,
// nobody reads the composer until the user picks again. Its placeholder tells how.

namespace app {

/// Before each frame that shows a game, and before each key in it.
void follow_typing(OmbrivantelView&, toolkit::Window&);

/// Focuses the input that a typed key is for, unless the user is filtering the roster. Closes a panel without an input.
void focus_input_for(OmbrivantelView&, toolkit::Event const& key);

/// From now on, the composer's lines are for this audience. The line that stood there waits as a draft of its own
/// audience; without such a channel, the line is reported as not sent.
void pick_audience(OmbrivantelView&, Audience const&);

/// Enter or a click on the composer: picks the channel in view.
void resume_composer(OmbrivantelView&, toolkit::Window&);

/// The user has turned to a person, or a command has failed: what is typed next may be meant for somebody else.
void pause_composer(OmbrivantelView&);

/// Escape, or a panel's "×". Leads back to the channel in view, unless half a whisper is left behind.
void leave_panel(OmbrivantelView&, toolkit::Window&);

/// Enter in the composer. `submit` returns false if the line can't be sent now. Then the line is reported as not sent
/// and stays selected, so that Enter tries again and typing replaces it.
void submit_line(OmbrivantelView&, std::function<bool()> const& submit);

/// Puts the beginning of a command into the composer.
void begin_command(OmbrivantelView&, toolkit::Window&, std::string_view = "/join ");

/// The composer's placeholder: the keys that lead back to the channel in view, or `usual` if the composer is open to
/// it.
char const* composer_placeholder(OmbrivantelView&, char const* usual);

} // namespace app

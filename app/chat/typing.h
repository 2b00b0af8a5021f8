#pragma once

#include "app/state/client_view.h"

#include <functional>

// Decides who reads what the user types. Text goes to the open whisper conversation, or else to the composer.
//
// The composer's line is for the audience that the user picked last: with a tab, with a command, or with Enter or a
// click on the composer, which pick the channel in view. When another channel comes into view, or the user selects a
// person, the composer is paused: it sends no chat until the user picks an audience again. The placeholder says how.
// A click on a member doesn't pause a composer that holds text. A line that wasn't sent appears in the transcript as
// "Not sent".

namespace app {

/// Pauses the composer if another channel has come into view. Called before each frame of a game and before each key.
void follow_typing(OmbrivantelView&, toolkit::Window&);

/// Focuses the conversation's input or the composer if the key edits text, unless the user is filtering the roster.
/// Closes an open panel that has no text input.
void focus_input_for(OmbrivantelView&, toolkit::Event const& key);

/// Directs the composer's lines to this audience, and restores the audience's draft. A line that was in the composer
/// becomes the draft of the previous audience, or is reported as not sent if that channel is no longer open.
void pick_audience(OmbrivantelView&, Audience const&);

/// Picks the channel in view as the audience, and focuses the composer.
void resume_composer(OmbrivantelView&, toolkit::Window&);

/// Stops chat lines until the user picks an audience. Called when the user selects a person or a command fails, since
/// the next line may not be meant for the channel.
void pause_composer(OmbrivantelView&);

/// Says why the composer's command is refused, reports the line as not sent, and pauses the composer. Returns true.
bool refuse_command(OmbrivantelView&, std::string why);

/// Closes the panel and focuses the composer. The friends panel also resumes it, unless a whisper is unfinished.
void leave_panel(OmbrivantelView&, toolkit::Window&);

/// Sends the composer's line with `submit`, which returns false if that isn't possible now. The line is then reported
/// as not sent and stays selected: Enter tries again, and typing replaces it.
void submit_line(OmbrivantelView&, std::function<bool()> const& submit);

/// What the "+" button puts into the composer.
constexpr std::string_view bare_join = "/join ";

/// Puts the beginning of a command into the composer, for the user to complete.
void begin_command(OmbrivantelView&, toolkit::Window&, std::string_view = bare_join);

/// Clears a composer that holds only `bare_join`, and restores the draft. Returns false for any other text.
bool cancel_join(OmbrivantelView&);

/// Returns the composer's placeholder: `usual` if typed text goes to the channel in view, or else which keys to press
/// first.
char const* composer_placeholder(OmbrivantelView&, char const* usual);

} // namespace app

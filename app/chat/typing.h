#pragma once

#include "app/state/client_view.h"

// The user talks to one addressee at a time, and only an act of theirs names them: a click on a tab or a person, a
// command, a way back to the channel. What is typed after it reaches them or nobody, whatever happens meanwhile.

namespace app {

/// Before each frame that shows a game.
void follow_typing(OmbrivantelView&, toolkit::Window&);

/// Every key goes through here. `route` carries it out, or answers false to leave it to an input.
void follow_key(OmbrivantelView&, toolkit::Event const&, bool (*route)(OmbrivantelView&, toolkit::Event const&));

/// A key in the game's window. Answers whether it was taken.
bool handle_game_key(OmbrivantelView&, toolkit::Event const&);

/// Enter, with words for nobody, or with a command behind others. One right behind them is a line of its own.
bool refuse_stray_words(OmbrivantelView&, TypedLine&);

/// The user has named them in the game's window. What stands in the composer for others is shown as not sent.
void talk_to(OmbrivantelView&, Audience const&);

/// What the composer says: what has to be done before anybody would read a line, or else the usual words.
char const* invitation(OmbrivantelView&, char const* usual);

/// By a press on it, which has set its caret.
void turn_to_composer(OmbrivantelView&, toolkit::Window&);

/// By Escape or a panel's "×". It leads from a conversation to the channel, unless a whisper has been begun.
void leave_panel(OmbrivantelView&, toolkit::Window&);

/// In the composer. What that held is shown as not sent.
void begin_command(OmbrivantelView&, toolkit::Window&, std::string_view = "/join ");

} // namespace app

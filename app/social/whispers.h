#pragma once

#include "app/state/client_view.h"

namespace app {

/// Opens the conversation with this person and pauses the composer. The social panel has to be open.
void talk_to_person(OmbrivantelView&, toolkit::Window&, Addressee const&, ConversationId = 0);

/// Returns whether the message was sent. A notice reports a message that is too long.
bool whisper_to_open_conversation(OmbrivantelView&, std::string_view message);

/// Handles Enter in the open conversation. A command is moved to the composer and submitted there.
void submit_whisper(OmbrivantelView&, toolkit::Event const& enter);

/// Reports the input's text as not sent, unless it is too long. The text stays selected: Enter tries again, typing
/// replaces it.
void report_unsent_whisper(OmbrivantelView&);

} // namespace app

#pragma once

#include "app/state/client_view.h"

namespace app {

/// Opens the conversation with this person and pauses the composer. The social panel has to be open.
void talk_to_person(OmbrivantelView&, toolkit::Window&, Addressee const&, ConversationId = 0);

/// Returns whether it was sent. A notice tells what is wrong with a message that is too long.
bool whisper_to_open_conversation(OmbrivantelView&, std::string_view message);

/// Enter in the open conversation. A command is carried out by the composer.
void submit_whisper(OmbrivantelView&, toolkit::Event const& enter);

/// The input's text shows as not sent, unless it is too long. It stays selected: Enter tries again, typing replaces it.
void report_unsent_whisper(OmbrivantelView&);

} // namespace app

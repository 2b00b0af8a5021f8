#pragma once

#include "app/state/client_view.h"

namespace app {

/// Answers whether it was sent. A notice tells what is wrong with one that may not be.
bool whisper_to_open_conversation(OmbrivantelView&, std::string_view message);

/// Enter in the open whisper conversation. What is not sent stays; a command is carried out as in the composer.
void submit_whisper(OmbrivantelView&, toolkit::Event const& enter);

/// The user has picked this person to talk to. The panel has to be open.
void talk_to_person(OmbrivantelView&, toolkit::Window&, Addressee const&, ConversationId = 0);

} // namespace app

#pragma once

#include "app/state/client_view.h"

namespace app {

/// Answers whether it was sent. A notice tells what is wrong with one that may not be.
bool whisper_to_open_conversation(OmbrivantelView&, std::string_view message);

/// Enter in the open whisper conversation. What is not sent stays.
void submit_whisper(OmbrivantelView&);

} // namespace app

#pragma once

#include "app/chat/inputs.h"
#include "app/state/product_session.h"

// Functions for the composer's line, shared by the three games.

namespace app {

/// Returns the name in "/join name" or "/j name". The command may be in capitals. `line` must be trimmed.
std::optional<std::string_view> channel_to_join(std::string_view line);

/// Whether the line is for the channel in view: plain text, "/ text" or "/me". Other commands name their own audience.
bool is_chat(std::string_view line);

/// Sends the command and clears the composer. Without a running session, does nothing and returns false.
bool send_composed(ProductSession const&, ChatInputs&, SessionCommand);

} // namespace app

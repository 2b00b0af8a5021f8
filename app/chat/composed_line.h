#pragma once

#include "app/chat/inputs.h"
#include "app/state/product_session.h"

// What the composers of the three games have in common.

namespace app {

/// The name in "/join name" or "/j name", whatever the capitals. The line has been trimmed.
std::optional<std::string_view> channel_to_join(std::string_view line);

/// Whether the line is for the channel in view: plain text, "/ text" or "/me". Other commands name their own audience.
bool is_chat(std::string_view line);

/// Empties the composer only if a running session has taken the command. Returns whether one has.
bool send_composed(ProductSession const&, ChatInputs&, SessionCommand);

} // namespace app

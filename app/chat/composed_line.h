#pragma once

#include "app/chat/inputs.h"
#include "app/state/product_session.h"

// What the composers of the two classic games have in common.

namespace app {

/// The name in "/join name" or "/j name", whatever the capitals. The line has been trimmed.
std::optional<std::string_view> channel_to_join(std::string_view line);

/// Whether the line's first word says in some game who is to have the rest: "/join", "/j", "/w" or "/p".
bool names_its_audience(std::string_view line);

/// Whether the line is for those who are shown, as "/me" is. Other commands need nobody there.
bool is_said(std::string_view line);

/// Empties the composer only if a running session has taken the command. Answers whether one has.
bool send_composed(ProductSession const&, ChatInputs&, SessionCommand);

} // namespace app

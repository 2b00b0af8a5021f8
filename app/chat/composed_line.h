#pragma once

#include "app/chat/inputs.h"
#include "app/state/product_session.h"

// What the composers of the three games have in common.

namespace app {

inline constexpr std::string_view not_sent = "Not sent";

/// The name in "/join name" or "/j name", whatever the capitals. The line has been trimmed.
std::optional<std::string_view> channel_to_join(std::string_view line);

/// Whether "/join", "/j", "/w" or "/p" says who is to have the rest, as the first word or right behind others.
bool names_its_audience(std::string_view line);

/// Whether it is a "/w" that says nothing to anybody yet.
bool lacks_its_message(std::string_view line);

/// From such a word on that stands behind others, if there is one.
std::string_view command_within(std::string_view line);

/// Whether the user is still at it, and would know it again.
bool is_draft(TypedLine const&);

/// The channel that a "/join" has asked for, until it is there.
Audience channel_called(std::string_view name);

/// An entry of a transcript that goes, of which a line that was not sent has yet to be read. Null is another entry.
void keep_told(ProductSession& session, auto const* entry)
{
    if (entry && entry->text.starts_with(not_sent))
        session.keep_unsent({entry->text});
}

/// Empties the composer only if a running session has taken the command. Answers whether one has.
bool send_composed(ProductSession const&, ChatInputs&, SessionCommand);

} // namespace app

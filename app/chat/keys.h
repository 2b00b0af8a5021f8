#pragma once

#include "app/chat/inputs.h"
#include "app/chat/roster.h"

#include <functional>

// The pieces of a game's key handling. Each answers whether it has taken the key.

namespace app {

/// Ctrl+C copies what is selected of a transcript's `rows`. An input has the focus whenever the pointer rests on it, so
/// it gets the key only if it has something to copy.
bool handle_copy_key(toolkit::Event const&, ChatInputs const&, ui::TranscriptSelection const&,
                     std::function<std::vector<ui::RowText>()> const& rows);

/// Comes last. Enter sends the composer's line by `submit`, as `submit_line` has it, or else focuses the composer.
/// Escape clears the roster's filter or a command, or else takes the focus from the inputs.
bool handle_input_key(OmbrivantelView&, toolkit::Event const&, std::function<bool()> const& submit);

/// The arrows, the page keys, Home and End move the selection while the roster has the keys.
template <class Person>
bool handle_roster_key(toolkit::Event const& event, ChatInputs const& inputs, Roster<Person>& roster, float row_height)
{
    auto const page = static_cast<std::ptrdiff_t>(std::max(1.f, roster.scroll->height / row_height));
    if (inputs.role() != InputRole::Roster)
        return false;
    if (event.key == "up" || event.key == "down")
        roster.move_selection(event.key == "up" ? -1 : 1);
    else if (event.key == "pageup" || event.key == "pagedown")
        roster.move_selection(event.key == "pageup" ? -page : page);
    else if (event.key == "home" || event.key == "end")
        roster.select_at(event.key == "home" ? 0 : std::ssize(roster.rows));
    else
        return false;
    return true;
}

/// The keys of a channel's `transcript` and `roster`, if one is shown. Its `text_of` gives an entry as it is copied.
template <class Channel>
bool handle_channel_key(toolkit::Event const& event, ChatInputs const& inputs, Channel* shown, float row_height)
{
    auto const rows = [shown] {
        return shown->transcript.row_texts([shown](auto const& entry) { return shown->text_of(entry); });
    };
    return shown && (handle_copy_key(event, inputs, *shown->transcript.selection, rows) ||
                     handle_roster_key(event, inputs, shown->roster, row_height));
}

} // namespace app

#pragma once

#include "app/chat/inputs.h"
#include "app/chat/roster.h"

#include <functional>

// Key handlers shared by the three games. Each returns whether it has handled the key.

namespace app {

/// Ctrl+C copies the selected part of a transcript. If the focused input has a selection, the key is left to the input.
bool handle_copy_key(toolkit::Event const&, ChatInputs const&, ui::TranscriptSelection const&,
                     std::function<std::vector<ui::RowText>()> const& rows);

/// Enter sends the composer's line with `submit_line`, focuses an empty composer, or reports text in the roster's
/// filter as not sent. Escape clears the filter or a "/join " without a name; if there is neither, Escape removes the
/// focus. Called after all other handlers.
bool handle_input_key(OmbrivantelView&, toolkit::Event const&, std::function<bool()> const& submit);

/// The arrow keys, Page Up, Page Down, Home and End move the roster's selection while the roster has the focus. Enter
/// does nothing while the filter finds members.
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
        return event.key == "enter" && !roster.filter.empty() && roster.people_shown() > 0;
    return true;
}

/// Handles the keys of the transcript and the roster of the `shown` channel, which is null if no channel is shown.
/// `Channel::text_of` returns a transcript entry as copied text.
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

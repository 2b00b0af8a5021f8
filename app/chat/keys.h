#pragma once

#include "app/chat/inputs.h"
#include "app/chat/roster.h"

#include <functional>

// The pieces of a game's key handling. Each answers whether it has taken the key.

namespace app {

struct OmbrivantelView;

/// A row of a game's table of keys.
struct Binding {
    bool (*applies)(OmbrivantelView const&);
    std::string_view key;
    void (*act)(OmbrivantelView&, toolkit::Window&);
};

/// The first that applies takes the key.
bool run_bindings(std::span<Binding const>, OmbrivantelView&, toolkit::Event const&);

/// Ctrl+C copies what is selected of a transcript's `rows`. An input has the focus whenever the pointer rests on it, so
/// it gets the key only if it has something to copy.
bool handle_copy_key(toolkit::Event const&, ChatInputs const&, ui::TranscriptSelection const&,
                     std::function<std::vector<ui::RowText>()> const& rows);

/// Comes last. Enter gives the keys to the composer; Escape takes them, after it has emptied the roster's filter.
bool handle_input_key(toolkit::Event const&, ChatInputs&);

/// The same for a composer that has no keys of its own but Enter, which calls `submit`.
bool handle_composer_key(toolkit::Event const&, ChatInputs&, std::function<void()> const& submit);

/// The arrows, the page keys, Home and End move the selection while the roster has the keys.
template <class Person>
bool handle_roster_key(toolkit::Event const& event, ChatInputs const& inputs, Roster<Person>& roster, float row_height)
{
    if (inputs.role() != InputRole::Roster)
        return false;
    auto const page = static_cast<std::ptrdiff_t>(std::max(1.f, roster.scroll->height / row_height));
    auto const all = std::ssize(roster.rows);

    struct Move {
        std::string_view key;
        void (Roster<Person>::*go)(std::ptrdiff_t);
        std::ptrdiff_t way;
    };
    Move const moves[] = {
        {"up", &Roster<Person>::move_selection, -1},
        {"down", &Roster<Person>::move_selection, 1},
        {"pageup", &Roster<Person>::move_selection, -page},
        {"pagedown", &Roster<Person>::move_selection, page},
        {"home", &Roster<Person>::select_at, 0},
        {"end", &Roster<Person>::select_at, all},
    };
    auto const* const move = std::ranges::find(moves, event.key, &Move::key);
    if (move == std::end(moves))
        return false;
    (roster.*move->go)(move->way);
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

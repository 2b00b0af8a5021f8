/*
 * Turns the text of a shortcut into a key event by stripping modifier prefixes, and matches real
 * events against the result.
 */
#include "toolkit/internal/scene/keystroke.h"

#include <array>

namespace toolkit {
namespace {

struct Modifier {
    std::string_view prefix;
    bool Event::*held;
};

constexpr std::array modifiers{
    Modifier{"ctrl-", &Event::ctrl},
    Modifier{"alt-", &Event::alt},
    Modifier{"shift-", &Event::shift},
    Modifier{"super-", &Event::super},
};

} // namespace

Event parse_keystroke(std::string_view keys)
{
    Event event{.type = Event::Key, .key = keys};
    // One pass strips prefixes in table order, so passes repeat to allow other orders:
    // "shift-ctrl-z" loses "shift-" in the first and "ctrl-" in the second.
    for (size_t round = 0; round < modifiers.size(); ++round) {
        for (auto const& [prefix, held] : modifiers) {
            if (event.key.starts_with(prefix)) {
                event.key.remove_prefix(prefix.size());
                event.*held = true;
            }
        }
    }
    return event;
}

bool is_keystroke(Event const& event, std::string_view keys)
{
    Event const wanted = parse_keystroke(keys);
    // Modifiers must match exactly, so "z" does not match ctrl-z.
    return event.key == wanted.key &&
           std::ranges::all_of(modifiers, [&](Modifier const& each) { return event.*each.held == wanted.*each.held; });
}

} // namespace toolkit

#pragma once

#include "app/chat/roster.h"
#include "system/unicode.h"
#include "ui/patterns/people.h"

namespace app {

/// A member's sort key in a roster. Members who are away come after all others. Each group is sorted by name.
struct RosterPlace {
    bool away = false;
    std::string_view name;
};

/// Returns the rows of a roster with a single heading. `matches` takes a member and a `ui::filter_query`;
/// `place_of` gives a member's `RosterPlace`.
template <class Person>
auto plain_roster_rows(std::vector<Person> const& members, std::string_view filter, auto const& matches,
                       auto const& place_of)
{
    // Case matters only between names that are otherwise equal. Each name is lowercased once, to keep sorting fast.
    using Key = std::tuple<bool, std::string, std::string_view>;
    std::vector<std::pair<Key, Person const*>> listed;
    auto const query = ui::filter_query(filter);
    for (auto const& member : members) {
        if (!matches(member, query))
            continue;
        RosterPlace const place = place_of(member);
        listed.emplace_back(Key{place.away, unicode::to_lower(place.name), place.name}, &member);
    }
    std::ranges::sort(listed);

    std::vector<typename Roster<Person>::Row> rows{RosterHeading{listed.size()}};
    rows.reserve(listed.size() + 1);
    for (auto const& [key, member] : listed)
        rows.emplace_back(*member);
    return rows;
}

} // namespace app

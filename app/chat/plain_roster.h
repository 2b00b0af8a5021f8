#pragma once

#include "app/chat/roster.h"
#include "system/unicode.h"
#include "ui/patterns/people.h"

namespace app {

/// Where someone stands in a roster: those who are away come last, and then the names decide.
struct RosterPlace {
    bool away = false;
    std::string_view name;
};

/// The rows of a roster that has one heading for everyone. `matches` takes a member and a `ui::filter_query`;
/// `place_of` gives a member's `RosterPlace`.
template <class Person>
auto plain_roster_rows(std::vector<Person> const& members, std::string_view filter, auto const& matches,
                       auto const& place_of)
{
    // Names count first without regard to case. Each is lowered once: a full channel is sorted at every change.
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

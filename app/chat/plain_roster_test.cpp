/*
 * Checks that plain_roster_rows() lists members who are away after the others, and sorts each
 * group by lowercased name.
 */
#include "app/chat/plain_roster.h"

#include <gtest/gtest.h>

namespace app {
namespace {

struct Person {
    bool away;
    std::string name;
    std::uint32_t member_id = 0;
};

TEST(PlainRoster, SortsAwayMembersLastAndNamesIgnoringCase)
{
    std::vector<Person> const members{{true, "Aaron"}, {false, "Émile"}, {false, "Bob"},
                                      {false, "bo"},   {false, "Bo"},    {false, "ada"}};
    auto const rows = plain_roster_rows(
        members, "", [](auto&, auto&) { return true; },
        [](Person const& person) {
            return RosterPlace{person.away, person.name};
        });

    std::string names;
    for (auto const& row : std::span(rows).subspan(1))
        names += std::get<Person>(row).name + " ";
    // "Bo" and "bo" are equal in lowercase, so the spelling as given decides between them, and 'B'
    // sorts before 'b'.
    EXPECT_EQ(names, "ada Bo bo Bob Émile Aaron ");
}

} // namespace
} // namespace app

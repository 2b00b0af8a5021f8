#include "ui/patterns/people.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <vector>

namespace ui {
namespace {

TEST(People, AFilterFindsAPartOfANameInAnyCase)
{
    EXPECT_TRUE(matches_filter("", filter_query(" \u00a0")));
    EXPECT_TRUE(matches_filter("Quillfeather", filter_query("  FEAT ")));
    EXPECT_TRUE(matches_filter("JÜRGEN", filter_query("jür")));
    EXPECT_FALSE(matches_filter("Quillfeather", filter_query("quill feather")));
}

TEST(People, StandByFlagThenByNameWhateverItsCase)
{
    using Person = std::pair<bool, std::string_view>;
    std::vector<Person> const ordered{{false, "ada"}, {false, "Bo"},    {false, "bo"},
                                      {false, "Bob"}, {false, "Émile"}, {true, "Aaron"}};
    std::vector<Person> people(ordered.rbegin(), ordered.rend());
    std::ranges::stable_sort(
        people, [](Person a, Person b) { return compare_people(a.first, a.second, b.first, b.second) < 0; });
    EXPECT_EQ(people, ordered);
}

} // namespace
} // namespace ui

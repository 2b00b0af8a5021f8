/*
 * Checks the order of versions with a table of groups, and the choice of the build number with
 * valid and nearly valid semantic versions.
 */
#include "updater/appcast/versions.h"

#include <gtest/gtest.h>

#include <vector>

namespace updater {
namespace {

TEST(Versions, CompareByRunsOfDigitsAndLetters)
{
    // Versions in one group are equal, and less than all in later groups.
    std::vector<std::vector<char const*>> const groups = {
        {"", "..é"}, {"a"},   {"Beta", "beta"}, {"betas"}, {"1.0", "1.00", "01-0"},     {"1.0beta", "1.0.beta"},
        {"1.0.1"},   {"1.9"}, {"1.10"},         {"12"},    {"99999999999999999999998"}, {"99999999999999999999999"},
    };
    // Compares each text with all texts, itself included, in both directions. The expected result
    // is 1, 0 or -1, depending on the order of the groups.
    for (int i = 0; i < std::ssize(groups); ++i)
        for (int j = 0; j < std::ssize(groups); ++j)
            for (auto const* const a : groups[i])
                for (auto const* const b : groups[j])
                    EXPECT_EQ(compare_versions(a, b), (i > j) - (i < j)) << a << " and " << b;

    EXPECT_EQ(compare_versions("1", "1.0.0"), 0);
    // A zero counts as missing only against the end or another zero. Against a word, the number is
    // greater.
    EXPECT_EQ(compare_versions("0", "a"), 1);
}

TEST(Versions, BuildIsThePatchNumberOfASemanticVersion)
{
    for (auto const* const version : {"0.1.37", "1.2.37-beta.1+007", "1.2.37+a-b"})
        EXPECT_EQ(build_of(version), "37");
    // Each text breaks one rule, such as three numbers, no leading zeros or no empty identifier,
    // and must come back whole.
    for (auto const* const other : {"1.2", "01.2.3", "1.2.3.4", "1.2.x", "1.2.3-", "1.2.3-01", "1.2.3+a+b"})
        EXPECT_EQ(build_of(other), other);
}

} // namespace
} // namespace updater

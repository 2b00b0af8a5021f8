/*
 * Checks the filter from the typed text to the match, with both functions together.
 */
#include "ui/patterns/people.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

TEST(People, FilterMatchesAnyPartOfANameIgnoringCase)
{
    // Both kinds of space are trimmed away, and the empty query that is left matches even an empty
    // name.
    EXPECT_TRUE(matches_filter("", filter_query(" \u00a0")));
    EXPECT_TRUE(matches_filter("Quillfeather", filter_query("  FEAT ")));
    EXPECT_TRUE(matches_filter("JÜRGEN", filter_query("jür")));
    // Trimming touches only the ends, so the inner space has to occur in the name.
    EXPECT_FALSE(matches_filter("Quillfeather", filter_query("quill feather")));
}

} // namespace
} // namespace ui

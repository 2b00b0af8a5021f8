/*
 * Tests on real folders that removal stays below the cache.
 */
#include "updater/working_folders.h"

#include "updater/testing/test_release.h"

#include <gmock/gmock.h>

namespace updater {
namespace {

TEST(WorkingFolders, RemovesOnlyFoldersBelowTheCache)
{
    TemporaryFolder const home;
    for (auto const* const file : {"cache/Staging/38/file", "cache2/file", "other/file"})
        write_file(home / file, "");
    // A snapshot, so that a wrong removal shows up wherever it happens.
    auto const all = names_below(home.path());

    for (auto const* const folder :
         {"cache", "cache/", "cache/.", "cache2", "other", "cache/..", "cache/Staging/..", "cache/Staging/../../other"})
        remove_staging_folder(home / folder, home / "cache");
    // An empty cache path must not count as the parent of every folder.
    remove_staging_folder(home / "other", "");
    EXPECT_EQ(names_below(home.path()), all);

    remove_staging_folder(home / "cache/Staging/38", home / "cache");
    // The parent "Staging" stays, though it is now empty.
    EXPECT_THAT(names_below(home / "cache"), testing::ElementsAre("Staging"));
}

} // namespace
} // namespace updater

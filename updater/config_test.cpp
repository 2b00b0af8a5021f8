/*
 * Checks the folders derived from several program paths, and the errors for unusable paths,
 * environments and feed addresses. No files are needed, since the paths are only taken apart as
 * text.
 */
#include "updater/config.h"

#include "system/testing/results.h"

#include <gtest/gtest.h>

namespace updater {
namespace {

ClientFacts const client{"https://feed.test/appcast.xml", "key", "0.1.37", "Ombrivantel", "id"};
// The relative XDG_CACHE_HOME must be ignored, so the tests expect the cache below HOME.
Environment const home({{"HOME", "/home/a"}, {"XDG_CACHE_HOME", "relative"}});

TEST(Config, InstallationRootIsAboveVersionsOrHoldsTheClient)
{
    // The last two cases are near misses: a folder whose name only begins with "versions", and a
    // versions folder that holds the program directly.
    std::pair<Path, Path> const cases[] = {
        {"/opt/o/versions/0.1.37/app", "/opt/o"},     {"/opt/o/VERSIONS/1/app", "/opt/o"},    {"/versions/1/app", "/"},
        {"/opt/versions2/1/app", "/opt/versions2/1"}, {"/opt/versions/app", "/opt/versions"},
    };
    for (auto const& [executable, root] : cases) {
        auto const config = must(resolve_update_paths(client, executable, home));
        EXPECT_EQ(config.install_root, root);
        EXPECT_EQ(config.launcher_path, root / "Ombrivantel");
        EXPECT_EQ(config.cache_directory, "/home/a/.cache/id/Updater");
    }
}

TEST(Config, ReportsInvalidFoldersAndFeedAddresses)
{
    EXPECT_EQ(error_text(resolve_update_paths(client, "versions/1/app", home)),
              "installation failed: versioned installation root is invalid");
    // An empty HOME counts as missing.
    EXPECT_EQ(error_text(resolve_update_paths(client, "/opt/app", Environment({{"HOME", ""}, {"OTHER", "/"}}))),
              "installation failed: Linux cache directory is unavailable");
    // The empty feed address is reported only because the path and the cache folder, which are
    // checked earlier, are valid.
    EXPECT_EQ(error_text(resolve_update_paths({}, "/opt/app", home)),
              "the update feed is invalid: invalid feed URL: relative URL without a base");
}

} // namespace
} // namespace updater

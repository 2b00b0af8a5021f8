/*
 * Builds a folder with near misses that the search for the client must pass over, and then adds
 * one file that it must find.
 */
#include "updater/contents.h"

#include "system/testing/results.h"
#include "updater/testing/test_release.h"

#include <gtest/gtest.h>

namespace updater {
namespace {

TEST(Contents, FindsTheClientAsARegularFileAtMostThreeFoldersDeep)
{
    TemporaryFolder const folder;
    // The platform only decides the file name to look for, so the Windows name works on any
    // system.
    auto const find = [&] { return find_application_dir(folder.path(), UpdatePlatform::WindowsX86_64); };
    // In order: a file one folder too deep, a folder with the client's name, a link to a file and
    // a link to a folder. Following either link would find the client.
    write_file(folder / "a/b/c/d/ombrivantel-app.exe", "");
    write_file(folder / "ombrivantel-app.exe/ombrivantel-app", "");
    create_symlink(folder / "a/b/c/d/ombrivantel-app.exe", folder / "a/ombrivantel-app.exe");
    create_directory_symlink(folder / "a/b/c/d", folder / "shortcut");
    EXPECT_EQ(error_text(find()), "failed to find the application inside " + folder.path().string());

    // Three folders deep is just within the limit, and the case of the name doesn't matter.
    write_file(folder / "a/b/c/OMBRIVANTEL-APP.EXE", "");
    EXPECT_EQ(must(find()), folder / "a/b/c");
}

} // namespace
} // namespace updater

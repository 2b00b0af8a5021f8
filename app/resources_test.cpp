/*
 * Checks the picture assets against the sources. One helper lists the files under `images`, the
 * other scans the text of `app` and `ui` for string literals that begin with that folder, and
 * `as_pattern` turns each literal into a wildcard that some file has to match. Both sides spell
 * their paths relative to the resources folder, so they can be compared as text.
 */
#include "app/preferences/chat_backgrounds.h"
#include "system/files.h"
#include "system/folders.h"
#include "system/testing/results.h"
#include "toolkit/image.h"

#include <gtest/gtest.h>

#include <fnmatch.h>
#include <set>

namespace app {
namespace {

namespace fs = std::filesystem;

/// As the code names them: "images/…".
std::set<std::string> pictures_on_disk()
{
    std::set<std::string> paths;
    for (auto const& entry : fs::recursive_directory_iterator(folders::resources() / "images"))
        if (entry.is_regular_file())
            paths.insert(entry.path().lexically_relative(folders::resources()));
    return paths;
}

/// Every text in the product's sources that begins with "images/".
std::set<std::string> paths_named_in_the_code()
{
    std::set<std::string> paths;
    for (auto const* const folder : {"app", "ui"}) {
        for (auto const& entry :
             fs::recursive_directory_iterator(fs::canonical(folders::resources()) / ".." / folder)) {
            // Tests are skipped because their literals need not name pictures; this very test
            // contains the searched text.
            if (!entry.is_regular_file() || entry.path().string().ends_with("_test.cpp"))
                continue;
            auto const source = must(files::read_text(entry.path()));
            // `at` is the opening quote, so the path starts one further and ends before the next
            // quote: `"images/a.png"` at 0 closes at 13 and gives the 12 characters between.
            for (auto at = source.find("\"images/"); at != source.npos; at = source.find("\"images/", at + 1))
                paths.insert(source.substr(at + 1, source.find('"', at + 1) - at - 1));
        }
    }
    return paths;
}

/// A path that the code completes, by a placeholder or at its end, matches whatever it may put there.
std::string as_pattern(std::string path)
{
    for (auto open = path.find('{'); open != path.npos; open = path.find('{'))
        path.replace(open, path.find('}', open) - open + 1, "*");
    return Path(path).has_extension() ? path : path + "*";
}

TEST(Resources, EveryPathInTheCodeNamesAPicture)
{
    auto const pictures = pictures_on_disk();
    auto const named = paths_named_in_the_code();
    // With an empty set the loop below would check nothing and still pass.
    ASSERT_FALSE(named.empty());
    for (auto const& path : named) {
        auto const fits = [pattern = as_pattern(path)](auto const& file) {
            // `fnmatch` returns 0 for a match. Without flags, `*` also matches slashes, so a
            // placeholder may span folders.
            return !fnmatch(pattern.c_str(), file.c_str(), 0);
        };
        EXPECT_TRUE(std::ranges::any_of(pictures, fits)) << path;
    }
    for (auto const& background : chat_background_table)
        EXPECT_TRUE(pictures.contains("images/backgrounds/thumbnails" / Path(background.image_path).filename()))
            << background.name;
}

TEST(Resources, EveryPictureDecodes)
{
    auto const pictures = pictures_on_disk();
    ASSERT_FALSE(pictures.empty());
    for (auto const& path : pictures)
        EXPECT_EQ(error_text(toolkit::decode_pixels(must(toolkit::read_asset(path)))), "(no error)") << path;
}

} // namespace
} // namespace app

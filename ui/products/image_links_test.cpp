/*
 * Checks which single words count as picture links, and what text is left once the links are taken
 * out.
 */
#include "ui/products/image_links.h"

#include <gmock/gmock.h>

namespace ui {
namespace {

using testing::ElementsAre;

TEST(ImageLinks, AreRecognisedByFileExtensionOrHost)
{
    // The capital letter tests that case is ignored. If the empty name matched, rows such as
    // "cat.gifv" would wrongly count as pictures.
    std::vector<std::string> const hosts{"Gifs.test", ""};
    std::pair<char const*, bool> const cases[] = {
        {"https://a.test/cat.PNG?size=2#top", true},
        {"http://a.test/cat.jpeg", true},
        {"https://a.test/.png", true},
        {"https://media.gifs.test/view/cat", true},
        {"https://GIFS.test", true},
        {"https://gifs.test:8080/cat", false},
        {"https://a.test/cat.gifv", false},
        {"https://a.test/page?file=cat.png", false},
        {"https://cat.png", false},
        {"HTTPS://a.test/cat.png", false},
        {"ftp://a.test/cat.png", false},
        {"https://", false},
    };
    // Each link is one word, so the number of links found is 0 or 1 and compares directly with the
    // flag.
    for (auto const& [link, is_image] : cases)
        EXPECT_EQ(extract_image_links(link, hosts).image_links.size(), is_image) << link;
}

TEST(ImageLinks, RemainingWordsAreSeparatedBySingleSpaces)
{
    // Line breaks, tabs and the em space U+2003 all separate words. The links keep their order and
    // their capitals.
    auto const split = extract_image_links("  look\nhttps://a.test/A.gif \u2003at\tthese http://a.test/b.webp ");
    EXPECT_EQ(split.remaining_text, "look at these");
    EXPECT_THAT(split.image_links, ElementsAre("https://a.test/A.gif", "http://a.test/b.webp"));
}

} // namespace
} // namespace ui

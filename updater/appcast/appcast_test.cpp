/*
 * Feeds small documents to `parse_appcast` and checks the offers or the exact error text, then
 * tests `select_update_item` on items built by hand. `parse_item` wraps the children of one item
 * in a complete feed, and the string constants supply the parts that a test isn't about. A case
 * thus shows only what differs from a valid item.
 */
#include "updater/appcast/appcast.h"

#include "system/testing/results.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace updater {
namespace {

using enum UpdatePlatform;

std::string const named = "<s:version>38</s:version><title>T</title>";
// Begins with a space so that it can follow the opening of any element. It has no `os` or
// `platform`, which the platform cases add themselves.
std::string const facts = R"( url="https://a.test/u" length="5" s:edSignature="S")";
std::string const enclosure = R"(<enclosure os="linux")" + facts + "/>";

// Binds the prefixes `s` and `u` that the fragments use. The second item holds only text and no
// archive, so each successful parse also shows that such an item is skipped.
auto parse_item(std::string const& children, UpdatePlatform platform = LinuxX86_64)
{
    return parse_appcast(R"(<rss xmlns:s="urn:ombrivantel:appcast" xmlns:u="urn:ombrivantel:update"><channel><item>)" +
                             children + "</item><item>for nobody</item></channel></rss>",
                         platform);
}

// Nearly every line holds a trap. The nested version 1 must be ignored, and 38 must win over the
// later 2. The `enclosure` for macOS is passed over, and the `artifact` wins because it precedes
// the Linux `enclosure`. The notes join plain text and CDATA but stop at the comment.
TEST(Appcast, ReadsOnlyDirectChildrenOfAnItem)
{
    auto const items = must(parse_item(R"(
        <deeper><s:version>1</s:version></deeper> <s:version> 38 </s:version> <s:version>2</s:version>
        <s:shortVersionString>0.1.38</s:shortVersionString> <u:title>Big &amp; new</u:title>
        <s:minimumSystemVersion>6.1</s:minimumSystemVersion>
        <description s:format="markdown"> # A<![CDATA[ <b> ]]><!-- ends it -->no more</description>
        <enclosure os="macos"/>
        <u:artifact platform="linux-x86_64" url="HTTPS://A.test/x/../b" length="+123" s:edSignature=" S" sha256="Ab"/>)" +
                                       enclosure));
    ASSERT_EQ(items.size(), 1u);
    auto const& [title, display_version, version, minimum, notes, format, artifact] = items[0];
    EXPECT_EQ(std::tie(title, display_version, version, minimum), std::tuple("Big & new", "0.1.38", "38", "6.1"));
    EXPECT_EQ(std::tie(notes, format), std::tuple("# A <b>", "markdown"));
    // Scheme and host are put in lower case and `x/../` is resolved. The signature, by contrast,
    // keeps its leading space, since attributes aren't trimmed.
    EXPECT_EQ(artifact.url.to_string(), "https://a.test/b");
    EXPECT_EQ(std::tie(artifact.content_length, artifact.ed25519_signature, artifact.sha256),
              std::tuple(123u, " S", "Ab"));
}

TEST(Appcast, UsesDefaultsForMissingElements)
{
    // No element, an empty one, and one whose text comes only after a child element: in all three,
    // the description counts as having no text.
    for (auto const* const description : {"", "<description/>", "<description><p>a</p>b</description>"}) {
        auto const item = must(parse_item(named + description + enclosure)).front();
        EXPECT_EQ(item.display_version, "T");
        EXPECT_EQ(item.notes, "Release notes are not available for this update.");
        EXPECT_EQ(item.notes_format, "plain-text");
        EXPECT_FALSE(item.artifact.sha256);
    }
}

TEST(Appcast, FindsTheArchiveForThePlatform)
{
    // Each opening is paired with the full set of platforms it must match. The `artifact` cases
    // show that a family name, a missing prefix or a missing platform matches none.
    std::pair<char const*, std::vector<UpdatePlatform>> const cases[] = {
        {"<enclosure", {MacOs}},
        {R"(<enclosure os="windows")", {WindowsX86_64, WindowsAarch64}},
        {R"(<enclosure os="windows-aarch64")", {WindowsAarch64}},
        {R"(<enclosure os="linux")", {LinuxX86_64}},
        {R"(<enclosure os="linux-x86_64")", {LinuxX86_64}},
        {R"(<enclosure os="Linux")", {}},
        {R"(<u:artifact platform="windows-x86_64")", {WindowsX86_64}},
        {R"(<u:artifact platform="linux")", {}},
        {R"(<artifact platform="linux-x86_64")", {}},
        {"<u:artifact", {}},
    };
    for (auto const& [opening, platforms] : cases) {
        for (auto const platform : {MacOs, WindowsX86_64, WindowsAarch64, LinuxX86_64}) {
            auto const none = "no update artifact is available for " + std::string(facts_of(platform).key);
            // Each opening is tried on all four platforms, so a match too many fails as well as a
            // match too few. A successful parse yields the text `(no error)`.
            EXPECT_EQ(error_text(parse_item(named + opening + facts + "/>", platform)),
                      std::ranges::count(platforms, platform) ? "(no error)" : none)
                << opening;
        }
    }
}

TEST(Appcast, ReportsInvalidFeeds)
{
    auto const with = [](std::string attributes) { return named + "<enclosure os='linux' " + attributes + "/>"; };
    // The cases built by `with` add one attribute at a time, so each gets past the check before
    // it. The address `x` is invalid throughout, but is reported only once the length is valid and
    // a signature is present, even an empty one.
    std::pair<std::string, std::string> const cases[] = {
        {"<a>", "mismatched tag at line 1"},
        {"<p:a/>", "unbound prefix at line 1"},
        {"<a xmlns:p='" + std::string(257, 'u') + "' p:a='' p:b=''/>", "a namespace is too long at line 1"},
        {"<version>38</version><u:version>38</u:version>" + enclosure, "item is missing sparkle:version"},
        {"<s:version> </s:version>" + named + enclosure, "item is missing sparkle:version"},
        {"<s:version>38</s:version>" + enclosure, "item is missing a display version"},
        {with(""), "artifact is missing url"},
        {with("url='x'"), "artifact is missing length"},
        {with("url='x' length=''"), "invalid enclosure length: cannot parse integer from empty string"},
        {with("url='x' length='-1'"), "invalid enclosure length: invalid digit found in string"},
        {with("url='x' length='+'"), "invalid enclosure length: invalid digit found in string"},
        {with("url='x' length='18446744073709551616'"),
         "invalid enclosure length: number too large to fit in target type"},
        {with("url='x' length='1'"), "artifact is missing edSignature"},
        {with("url='x' length='1' edSignature=''"), "invalid enclosure URL: relative URL without a base"},
    };
    for (auto const& [children, problem] : cases)
        EXPECT_EQ(error_text(parse_item(children)), "the update feed is invalid: " + problem);

    // The entity refers to itself, and would never stop growing if it were expanded. The
    // declaration is refused before that can matter.
    EXPECT_EQ(error_text(parse_appcast(R"(<!DOCTYPE a [<!ENTITY e "&e;&e;">]><a>&e;</a>)", LinuxX86_64)),
              "the update feed is invalid: a document type declaration is not allowed at line 1");
}

// Version 40 needs system 7, so it is chosen for 7.0 and for an unknown system, but not for 6.9.
// There 39 and 39.0 are equal and the later one, at index 3, wins. A running build 40 gets
// nothing, since an equal version isn't an update.
TEST(Appcast, SelectsTheLastOfTheNewestCompatibleItems)
{
    std::vector<AppcastItem> const items{
        {.version = "38"}, {.version = "40", .minimum_system_version = "7"}, {.version = "39"}, {.version = "39.0"}};
    EXPECT_EQ(select_update_item(items, "37", std::nullopt), &items[1]);
    EXPECT_EQ(select_update_item(items, "37", "7.0"), &items[1]);
    EXPECT_EQ(select_update_item(items, "37", "6.9"), &items[3]);
    EXPECT_EQ(select_update_item(items, "40", std::nullopt), nullptr);
}

} // namespace
} // namespace updater

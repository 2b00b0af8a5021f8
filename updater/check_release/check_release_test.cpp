/*
 * Runs the release checker as a separate program on a packed test release and its feed, and
 * compares what it prints. Each call of verdict() packs the release again, so a case can damage
 * either the feed, by replacing text in it, or a file in the release before packing.
 */
#include "system/folders.h"
#include "system/strings.h"
#include "system/testing/results.h"
#include "system/testing/tools.h"
#include "updater/testing/test_release.h"

#include <gmock/gmock.h>

namespace updater {
namespace {

using namespace testing;

/// Replaces `text` in the feed of the release, and returns the output of `ombrivantel-check-release`.
std::string verdict(TestRelease const& release, std::string_view text = "-", std::string_view replacement = "-")
{
    TemporaryFolder const folder;
    auto const archive = release.pack();
    write_file(folder / "update.zip", as_text(archive));
    AppcastItem offer{.display_version = "0.1.38", .version = "38", .notes = "notes"};
    offer.artifact = release.describe(archive);
    offer.artifact.url = must(Url::parse("https://a.test/update.zip"));
    // By default this replaces "-" with itself, which leaves the feed as it is.
    write_file(folder / "appcast.xml", strings::replace_all(feed_offering(offer), text, replacement));
    // The checker exits with an error for an invalid release, but here only its output matters, so
    // the shell turns each exit status into success. The first argument after the script becomes
    // $0, the program to run.
    return run_tool("sh",
                    {"-c", R"("$0" "$@" || true)", folders::executable().replace_filename("ombrivantel-check-release"),
                     folder / "appcast.xml", folder / "update.zip", release.public_key()});
}

TEST(CheckRelease, PrintsWhyAReleaseIsInvalid)
{
    TestRelease const release;
    auto const profile = release / "app/resources/service-profile.conf";
    write_file(profile, "live_endpoint =\n");
    // A valid release prints nothing, and an empty value in the profile is still valid.
    EXPECT_EQ(verdict(release), "");

    std::string const invalid = "the update feed is invalid: ";
    // This leaves "a.test/update.zip", which has no scheme.
    EXPECT_EQ(verdict(release, "https://", ""), invalid + "invalid enclosure URL: relative URL without a base\n");
    EXPECT_EQ(verdict(release, "https:", "ftp:"), invalid + "only http and https addresses can be fetched\n");
    // The byte 0xFF can't occur in UTF-8.
    EXPECT_EQ(verdict(release, "notes", "\xff"), invalid + "it is not UTF-8\n");
    // The spaces alone are 2097152 bytes, exactly the limit, and the rest of the feed exceeds it.
    EXPECT_EQ(verdict(release, "notes", std::string(2 << 20, ' ')), invalid + "it is larger than 2097152 bytes\n");
    EXPECT_THAT(verdict(release, "sha256=\"", "sha256=\"0"), HasSubstr("SHA-256 mismatch"));

    // The damaged profile is packed and signed like any other content, so the error comes from
    // reading the profile after staging.
    write_file(profile, "live_endpoint\n");
    EXPECT_THAT(verdict(release), HasSubstr(R"(is not "name = value")"));
}

} // namespace
} // namespace updater

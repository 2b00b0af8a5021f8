/*
 * Installs the client into a folder of its own and checks what lands on disk, then does the same
 * for publishing a release. The installation tests edit the service profile inside the installed
 * version and install again over it, so they cover what an update must carry along. The release
 * test makes several attempts on one site folder, and the later ones depend on what the earlier
 * ones left there.
 */
#include "client/testing/installation.h"
#include "system/files.h"
#include "system/service_profile.h"
#include "system/testing/results.h"
#include "system/testing/tools.h"
#include "updater/manifest.h"

#include <gmock/gmock.h>

namespace client {
namespace {

using testing::HasSubstr;

TEST(Installation, DesktopEntryStartsTheLauncherUnderAnyPrefix)
{
    Installation const installation;
    auto const entry = installation.prefix() / "share/applications/com.ombrivantel.sc2-chat.desktop";
    EXPECT_THAT(must(files::read_text(entry)), HasSubstr("Exec=\"" + installation.launcher().string() + "\"\n"));
}

TEST(Installation, ReinstallingKeepsThePreviousVersionAndTheEditedProfile)
{
    Installation const installation;
    auto const resources = installation.client().replace_filename("resources");
    auto const profile = resources / "service-profile.conf";
    auto const shipped = must(files::read_text(profile));
    must(files::append(profile, as_bytes("front_door_host = mine.test\ntrusted_roots = mine.pem\n")));
    must(files::append(resources / "mine.pem", as_bytes("roots")));

    // Installs again and checks that the edits, the added roots file and the untouched shipped
    // profile are all in place. `previous` is the executable that the manifest must name as the
    // one before, or nothing.
    auto const expect_kept = [&](std::optional<std::string> const& previous) {
        installation.install();
        auto const kept = must(ServiceProfile::read(profile));
        EXPECT_EQ(kept.text_or_empty(service_field::front_door_host), "mine.test");
        EXPECT_EQ(must(kept.trust_roots()).pem, "roots");
        EXPECT_EQ(must(files::read_text(resources / "service-profile.shipped")), shipped);
        EXPECT_EQ(must(updater::read_manifest(installation.root())).previous_executable, previous);
    };
    // Installing over the same version is no update, so the manifest names no previous executable.
    expect_kept({});

    // Renames the installed version, so that the next installation is an update.
    std::string const earlier = "versions/earlier/ombrivantel-app";
    // The edited profile moves along with the folder, so the next installation can find it only
    // under the earlier version.
    rename(resources.parent_path(), installation.client_of("earlier").parent_path());
    // Without this, the manifest would still name an executable in the folder that has just been
    // moved away.
    must(updater::write_manifest({.executable = earlier}, installation.root()));
    expect_kept(earlier);

    // Simulates a broken new version whose folder has been removed.
    remove_all(resources.parent_path());
    // The edits can now come only from the earlier version, which must also remain the previous
    // one instead of the removed folder.
    expect_kept(earlier);
}

TEST(Installation, FailedReinstallationKeepsTheEditedProfile)
{
    Installation const installation;
    auto const profile = installation.client().replace_filename("resources") / "service-profile.conf";
    // Unlike `mine.pem` in the test above, `missing.pem` is never written, so the profile names
    // roots that can't be read.
    must(files::append(profile, as_bytes("front_door_host = mine.test\ntrusted_roots = missing.pem\n")));
    auto const filled_in = must(files::read_text(profile));
    EXPECT_ANY_THROW(installation.install());
    EXPECT_EQ(must(files::read_text(profile)), filled_in);
}

TEST(Release, IsNotPublishedIfInvalidOrNotNewer)
{
    TemporaryFolder const folder;
    run_tool("openssl", {"genpkey", "-algorithm", "ed25519", "-out", folder / "key"});
    // Turns the outcome into text: the message of the exception, or "(published)" if there was
    // none. Every call uses the same key and site folder, so the order of the attempts matters.
    auto const problem_of = [&](std::string version, std::string address, std::string notes) -> std::string {
        try {
            make_release({std::move(version), std::move(notes), folder / "key", std::move(address), folder / "site"});
        } catch (std::exception const& failure) {
            return failure.what();
        }
        return "(published)";
    };
    std::string const address = "https://updates.example.org";
    EXPECT_THAT(problem_of("0.1.38", "updates.example.org", ""), HasSubstr("relative URL without a base"));
    EXPECT_THAT(problem_of("0.1.38", address, "\xff"), HasSubstr("it is not UTF-8"));
    // A refused release must not even leave the folder behind. This has to be checked before the
    // first success creates it.
    EXPECT_FALSE(files::exists(folder / "site"));

    EXPECT_EQ(problem_of("0.1.38", address, ""), "(published)");
    // The last number of the version is the build. 0.1.38 repeats build 38, and 0.2.9 is refused
    // as well, because 9 is below 38 although its middle number is higher.
    for (auto const* const version : {"0.1.38", "0.2.9"})
        EXPECT_THAT(problem_of(version, address, ""), HasSubstr("already offers build 38"));
}

} // namespace
} // namespace client

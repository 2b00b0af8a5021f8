#include "client/testing/installation.h"
#include "system/files.h"
#include "system/service_profile.h"
#include "system/testing/results.h"
#include "system/testing/tools.h"

#include <gmock/gmock.h>

namespace client {
namespace {

using testing::HasSubstr;

TEST(Installation, ItsDesktopEntryNamesTheLauncherWhateverThePrefix)
{
    Installation const installation;
    auto const entry = installation.prefix() / "share/applications/com.ombrivantel.sc2-chat.desktop";
    EXPECT_THAT(must(files::read_text(entry)), HasSubstr("Exec=\"" + installation.launcher().string() + "\"\n"));
}

TEST(Installation, AnotherOneKeepsTheProfileThatWasFilledIn)
{
    Installation const installation;
    auto const resources = installation.client().replace_filename("resources");
    auto const profile = resources / "service-profile.conf";
    auto const shipped = must(files::read_text(profile));
    must(files::append(profile, as_bytes("front_door_host = mine.test\ntrusted_roots = mine.pem\n")));
    must(files::append(resources / "mine.pem", as_bytes("roots")));

    auto const expect_kept = [&] {
        installation.install();
        auto const kept = must(ServiceProfile::read(profile));
        EXPECT_EQ(kept.text_or_empty(service_field::front_door_host), "mine.test");
        EXPECT_EQ(must(kept.trust_roots()).pem, "roots");
        EXPECT_EQ(must(files::read_text(resources / "service-profile.shipped")), shipped);
    };
    expect_kept();

    // As after a rise of the version.
    rename(resources.parent_path(), installation.client_of("earlier").parent_path());
    must(files::replace(installation.root() / "current.json",
                        as_bytes(R"({"schema":1,"executable":"versions/earlier/ombrivantel-app"})")));
    expect_kept();
}

TEST(Release, IsNotPublishedWhenNoClientWouldTakeIt)
{
    TemporaryFolder const folder;
    run_tool("openssl", {"genpkey", "-algorithm", "ed25519", "-out", folder / "key"});
    auto const problem_of = [&](std::string address, std::string notes) -> std::string {
        try {
            make_release({"0.1.1000000", std::move(notes), folder / "key", std::move(address), folder / "site"});
        } catch (std::exception const& failure) {
            return failure.what();
        }
        return "(published)";
    };
    EXPECT_THAT(problem_of("updates.example.org", ""), HasSubstr("relative URL without a base"));
    EXPECT_THAT(problem_of("https://updates.example.org", "\xff"), HasSubstr("it is not UTF-8"));
    EXPECT_FALSE(files::exists(folder / "site"));
}

} // namespace
} // namespace client

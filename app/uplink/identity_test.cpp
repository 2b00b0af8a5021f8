#include "app/uplink/identity.h"

#include "system/files.h"
#include "system/testing/results.h"
#include "system/testing/temporary_folder.h"

#include <gmock/gmock.h>

namespace app {
namespace {

struct FeedIdentity : testing::Test {
    std::string loaded() const
    {
        auto const found = load_feed_identity(folder);
        return found ? std::string(as_text(found->token.view())) + " " + found->feed_id + " " + found->url : "none";
    }

    TemporaryFolder const home;
    Path const folder = home / "not yet there";
    Path const file = folder / "live-feed.json";
    StoredIdentity const identity{*SecretBytes::copy_of(as_bytes("s3cret\"é")), "f1", "https://a/\\é"};
};

TEST_F(FeedIdentity, IsKeptWithItsTokenProtected)
{
    EXPECT_EQ(loaded(), "none");
    must(save_feed_identity(folder, identity));
    EXPECT_EQ(loaded(), "s3cret\"é f1 https://a/\\é");

    auto const stored = must(files::read_text(file));
    EXPECT_THAT(stored, testing::StartsWith(R"({"token":")"));
    EXPECT_THAT(stored, testing::EndsWith(R"(","feed_id":"f1","url":"https://a/\\é"})"));
    EXPECT_THAT(stored, testing::Not(testing::HasSubstr("s3cret")));

    must(files::remove(folder / "protection.key"));
    EXPECT_EQ(loaded(), "none");
}

TEST_F(FeedIdentity, ReadsAPlainTokenButNoDamagedFile)
{
    std::pair<std::string_view, std::string_view> const cases[] = {
        {R"({"url":"u","more":[1],"feed_id":"f","token":"plain!"})", "plain! f u"},
        {R"({"token":"QUJD","feed_id":"f","url":"u"})", "QUJD f u"},
        {R"({"token":"t","feed_id":"f"})", "none"},
        {R"({"token":"","feed_id":"f","url":"u"})", "none"},
        {R"({"token":"t","feed_id":"f","url":"u"}})", "none"},
        {R"(["t","f","u"])", "none"},
        {"", "none"},
    };
    for (auto const& [content, expected] : cases) {
        must(files::replace(file, as_bytes(content)));
        EXPECT_EQ(loaded(), expected) << content;
    }
}

TEST_F(FeedIdentity, TellsWhyItCannotBeSaved)
{
    EXPECT_EQ(error_text(save_feed_identity({}, identity)), "transport error: no home directory for the feed identity");
    std::filesystem::create_directories(file);
    EXPECT_THAT(error_text(save_feed_identity(folder, identity)),
                testing::StartsWith("transport error: write feed identity: "));
}

} // namespace
} // namespace app

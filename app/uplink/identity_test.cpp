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
        {R"({"url":"http://a","more":[1],"feed_id":"f","token":"plain!"})", "plain! f http://a"},
        {R"({"token":"QUJD","feed_id":"f","url":"http://a"})", "QUJD f http://a"},
        {R"({"token":"t","feed_id":"f"})", "none"},
        {R"({"token":"t","feed_id":"f","url":"file:///etc"})", "none"},
        {R"({"token":"","feed_id":"f","url":"http://a"})", "none"},
        {R"({"token":"t","feed_id":"f","url":"http://a"}})", "none"},
        {R"(["t","f","http://a"])", "none"},
        {"", "none"},
    };
    for (auto const& [content, expected] : cases) {
        must(files::replace(file, as_bytes(content)));
        EXPECT_EQ(loaded(), expected) << content;
    }
}

TEST_F(FeedIdentity, IsGoneAfterItsRemoval)
{
    must(remove_feed_identity(folder));
    must(save_feed_identity(folder, identity));
    must(remove_feed_identity(folder));
    EXPECT_EQ(loaded(), "none");
}

TEST(PageAddress, IsAWebUrlWithoutInvisibleCharacters)
{
    for (auto const* const good :
         {"https://live.example.org/f/7c1e", "HTTP://127.0.0.1:8080/f?a=b#c", "https://a/\\é", "https://[::1]/"})
        EXPECT_TRUE(is_page_address(good)) << good;
    for (auto const* const bad : {
             "",
             "live.example.org",
             "javascript:alert(1)",
             "file:///etc/passwd",
             "ws://a",
             "https://",
             " https://a",
             "https://a/b c",
             "https://a/\nhttps://b",
             "https://a/\t",
             "https://a/\u00A0",
             "https://a/\u202Egpj.exe",
             "https://a/\u2066b",
             "https://a/\u200Bb",
             "https://a/\x7F",
         })
        EXPECT_FALSE(is_page_address(bad)) << bad;
}

TEST_F(FeedIdentity, ReportsWhyItCannotBeSaved)
{
    EXPECT_EQ(error_text(save_feed_identity({}, identity)), "transport error: no home directory for the feed identity");
    std::filesystem::create_directories(file);
    EXPECT_THAT(error_text(save_feed_identity(folder, identity)),
                testing::StartsWith("transport error: write feed identity: "));
}

} // namespace
} // namespace app

#include "core/games/wc3/offline_cookie.h"

#include "system/files.h"
#include "system/testing/results.h"
#include "system/testing/temporary_folder.h"

#include <gtest/gtest.h>

namespace wc3 {
namespace {

struct OfflineCookie : testing::Test {
    std::string stored() const
    {
        auto const cookie = store.read();
        return !cookie ? cookie.error().detail() : *cookie ? std::string(as_text((*cookie)->view())) : "(none)";
    }

    TemporaryFolder home;
    OfflineCookieStore const store{home.as_home()};
    Path const file = home / "Ombrivantel/WC3/wc3-offline-cookie.bin";
};

TEST_F(OfflineCookie, IsKeptProtectedUntilItIsRemoved)
{
    EXPECT_EQ(stored(), "(none)");
    std::string const longest(longest_cookie, 'c');
    must(store.replace(as_bytes(longest)));
    EXPECT_EQ(stored(), longest);
    EXPECT_EQ(must(files::read_text(file)).find("cccccccc"), std::string::npos);

    for (auto const& unfit : {std::string(), longest + "c"})
        EXPECT_EQ(store.replace(as_bytes(unfit)).error().detail(), "WC3 offline cookie has an invalid length");
    EXPECT_EQ(stored(), longest);

    must(store.remove());
    must(store.remove());
    EXPECT_EQ(stored(), "(none)");
}

TEST_F(OfflineCookie, ReadsAnUnprotectedFileButNoMalformedOne)
{
    constexpr auto misshapen = "WC3 offline cookie has an invalid file shape";
    std::pair<std::string, std::string> const cases[] = {
        {"from an older version", "from an older version"},
        {"", misshapen},
        {std::string(20'000, 'c'), misshapen},
        {std::string(longest_cookie + 1, 'c'), "WC3 offline cookie has an invalid length"},
    };
    for (auto const& [content, expected] : cases) {
        must(files::replace(file, as_bytes(content)));
        EXPECT_EQ(stored(), expected);
    }

    must(store.replace(as_bytes("cookie")));
    must(files::remove(file.parent_path() / "protection.key"));
    EXPECT_EQ(stored(), "(none)");

    must(files::rename(file, home / "elsewhere"));
    std::filesystem::create_symlink(home / "elsewhere", file);
    EXPECT_EQ(stored(), misshapen);
}

TEST_F(OfflineCookie, CannotBeKeptWithoutAFolder)
{
    OfflineCookieStore const homeless{Environment(Environment::Variables())};
    EXPECT_FALSE(must(homeless.read()));
    must(homeless.remove());
    EXPECT_EQ(homeless.replace(as_bytes("cookie")).error().detail(), "could not locate a WC3 offline-cookie directory");
}

} // namespace
} // namespace wc3

#include "core/session/credential_cache.h"

#include "system/files.h"
#include "system/testing/results.h"
#include "system/testing/temporary_folder.h"

#include <gmock/gmock.h>

namespace session {
namespace {

using testing::HasSubstr;
using testing::StartsWith;

SecretBytes secret(std::string_view text)
{
    return SecretBytes::copy_of(as_bytes(text)).value();
}

struct Cache : testing::Test {
    std::string loaded()
    {
        auto const credential = cache.load();
        if (!credential)
            return credential.error().detail();
        return *credential ? std::string(as_text((*credential)->view())) : "(none)";
    }

    TemporaryFolder home;
    bgs::CredentialCachePaths const paths = bgs::credential_cache_path(ProductKind::StarCraft2, home.as_home());
    Path const primary = paths.primary.value();
    Path const older = paths.legacy.value();
    CredentialCache cache{paths};
};

TEST_F(Cache, StoresACredentialProtectedUntilItIsRemoved)
{
    EXPECT_EQ(loaded(), "(none)");
    must(cache.remove());

    must(cache.store(secret("open sesame")));
    EXPECT_EQ(loaded(), "open sesame");
    EXPECT_THAT(must(files::read_text(primary)), Not(HasSubstr("sesame")));
    using enum std::filesystem::perms;
    EXPECT_EQ(status(primary).permissions(), owner_read | owner_write);

    must(cache.remove());
    EXPECT_FALSE(files::exists(primary));
}

TEST_F(Cache, ReadsTheOlderFileUntilASignOut)
{
    must(files::replace(older, as_bytes("older")));
    EXPECT_EQ(loaded(), "older");
    must(files::replace(primary, as_bytes("plain")));
    EXPECT_EQ(loaded(), "plain");

    must(cache.remove());
    EXPECT_EQ(loaded(), "(none)");
    EXPECT_EQ(must(files::read_text(older)), "older");

    must(cache.store(secret("new")));
    EXPECT_EQ(loaded(), "new");
}

TEST_F(Cache, ADamagedFileCountsAsNoCredential)
{
    must(cache.store(secret("a")));
    auto damaged = must(files::read(primary));
    damaged.back() ^= 1;
    must(files::replace(primary, damaged));
    EXPECT_EQ(loaded(), "(none)");
}

TEST_F(Cache, RejectsEmptyAndTooLongCredentials)
{
    auto const invalid = "credential cache has an invalid length";
    must(files::replace(older, {}));
    EXPECT_EQ(loaded(), invalid);

    std::string const longest(16'384, 'x');
    must(cache.store(secret(longest)));
    EXPECT_EQ(cache.store(secret(longest + "x")).error().detail(), invalid);
    EXPECT_EQ(loaded(), longest);

    for (auto const size : {16'385, 100'000}) {
        must(files::replace(primary, Bytes(size, 'x')));
        EXPECT_EQ(loaded(), invalid);
    }
}

TEST_F(Cache, SaysWhichStepFailed)
{
    must(files::replace(primary.parent_path(), as_bytes("a file in the folder's place")));
    EXPECT_THAT(cache.store(secret("a")).error().detail(), StartsWith("credential cache create directory failed: "));
    must(files::remove(primary.parent_path()));

    create_directories(primary / "inside");
    EXPECT_EQ(loaded(), "credential cache is not a regular file");
    EXPECT_THAT(cache.store(secret("a")).error().detail(), StartsWith("credential cache replace failed: "));
    EXPECT_THAT(cache.remove().error().detail(), StartsWith("credential cache delete failed: "));
    for (auto const& entry : std::filesystem::directory_iterator(primary.parent_path()))
        EXPECT_NE(entry.path().extension(), ".tmp");

    remove_all(primary);
    must(files::replace(home / "elsewhere", as_bytes("a")));
    create_symlink(home / "elsewhere", primary);
    EXPECT_EQ(loaded(), "credential cache is not a regular file");

    EXPECT_EQ(error_text(CredentialCache({}).load()),
              "authentication error: could not locate the current user's home directory");
}

} // namespace
} // namespace session

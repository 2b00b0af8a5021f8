/*
 * Checks both sources of the host identity, the machine id files and the random value stored per
 * user. The fixture points the host at files in a fresh folder, so the real machine's id plays no
 * part.
 */
#include "system/host_identity.h"

#include "system/files.h"
#include "system/testing/results.h"
#include "system/testing/temporary_folder.h"

#include <gtest/gtest.h>

namespace {

struct HostIdentity : testing::Test {
    Result<Bytes> of_user(Environment::Variables variables) const
    {
        return host.derive_host_identity(Environment(std::move(variables)), secure_random());
    }

    // Must be declared before `host`, whose initializer uses its path.
    TemporaryFolder folder;
    Host const host{{folder / "first-id", folder / "second-id"}};
};

// The expected value comes from `openssl dgst -sha256 -mac HMAC`.
TEST_F(HostIdentity, IsDerivedFromTheFirstValidMachineId)
{
    // An invalid first file must be passed over rather than end the search.
    must(files::replace(folder / "first-id", as_bytes("uninitialized\n")));
    must(files::replace(folder / "second-id", as_bytes("0123456789abcdef0123456789abcdef\n")));
    EXPECT_EQ(to_hex(must(of_user({}))), "08bc830f9eb99997859160e25f01e7fef6b42a1509637d5e7f852bde3146a5b3");
}

TEST_F(HostIdentity, IsRandomAndStoredWithoutAMachineId)
{
    auto const first = must(of_user({{"APPDATA", folder / "mira"}}));
    EXPECT_EQ(first.size(), 32u);
    // The second call must read the stored bytes. Another folder gives other bytes, and without a
    // folder the call fails.
    EXPECT_EQ(must(of_user({{"APPDATA", folder / "mira"}})), first);
    EXPECT_NE(must(of_user({{"APPDATA", folder / "nova"}})), first);
    EXPECT_FALSE(of_user({}));
}

} // namespace

#include "core/bgs/credential_paths.h"

#include <gtest/gtest.h>

namespace bgs {
namespace {

TEST(CredentialPaths, NeedADataFolderAndOnlyStarCraft2HasALegacyFile)
{
    Environment const home(Environment::Variables{{"APPDATA", "/data"}});
    auto const sc2 = credential_cache_path(ProductKind::StarCraft2, home);
    EXPECT_EQ(sc2.primary, "/data/Ombrivantel/web-credentials-S2.bin");
    EXPECT_EQ(sc2.legacy, "/data/Ombrivantel/web-credentials.bin");
    EXPECT_FALSE(credential_cache_path(ProductKind::Remastered, home).legacy);

    Environment const homeless(Environment::Variables{{"APPDATA", ""}});
    EXPECT_FALSE(credential_cache_path(ProductKind::StarCraft2, homeless).primary);
}

} // namespace
} // namespace bgs

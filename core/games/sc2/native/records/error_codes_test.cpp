/*
 * Checks that an error is shown by its catalog text, then by its symbolic name, then by its bare
 * number, and that lookups can run while another thread replaces the catalog. The process shares
 * one catalog, so the fixture empties it before and after each test.
 */
#include "core/games/sc2/native/records/error_codes.h"

#include <gtest/gtest.h>

#include <thread>

namespace sc2 {
namespace {

class ErrorCodes : public ::testing::Test {
    void SetUp() override { ErrorCatalog::replace({}); }
    void TearDown() override { ErrorCatalog::replace({}); }
};

TEST_F(ErrorCodes, AreShownByCatalogTextThenNameThenNumber)
{
    EXPECT_EQ(battlenet_error_text(10000), "ERROR_CHANNEL_FULL (Battle.net error 10000)");
    EXPECT_EQ(battlenet_error_text(18), "Battle.net error 18");
    EXPECT_EQ(battlenet_error_label(18), std::nullopt);

    ErrorCatalog::replace({{10000, "That channel is full."}, {12000, "Not today."}});
    EXPECT_EQ(battlenet_error_text(10000), "That channel is full. (Battle.net error 10000)");
    EXPECT_EQ(battlenet_error_label(12000), "Not today.");
    EXPECT_EQ(battlenet_error_label(0), "ERROR_OK");
}

TEST_F(ErrorCodes, CanBeLookedUpWhileTheCatalogIsReplaced)
{
    constexpr int rounds = 500;
    // Filled before the loader starts, so the first lookup finds the text even if the loader
    // hasn't run yet.
    ErrorCatalog::replace({{1, "Broken."}});
    // Its destructor joins the thread at the end of the test body, so no replacement can follow
    // the one in `TearDown`.
    std::jthread const loader([] {
        for (int round = 0; round < rounds; ++round)
            ErrorCatalog::replace({{1, "Broken."}});
    });
    for (int round = 0; round < rounds; ++round)
        ASSERT_EQ(battlenet_error_label(1), "Broken.");
}

} // namespace
} // namespace sc2

/*
 * Tests which pending join an answer claims, with and without a token, and how the age of the join
 * limits this.
 */
#include "core/games/sc2/chat/joins.h"

#include "system/testing/results.h"

#include <gtest/gtest.h>

namespace sc2::chat {
namespace {

constexpr Instant start{1h};
using Public = ConversationKey::Public;

TEST(PendingJoins, AnswerWithoutATokenMustMatchASingleJoin)
{
    PendingJoins joins;
    joins.add(1, Public{1028}, start);
    joins.add(2, Public{1030}, start);
    joins.add(3, ConversationKey::Private{"Den"}, start);

    // Both public joins fit, so the claim fails and leaves them in place for the claims below.
    EXPECT_EQ(joins.claim({.channel_type = 4}, start).error().detail(),
              "Battle.net omitted the join token for multiple matching requests");
    EXPECT_EQ(must(joins.claim({}, start)), std::nullopt);
    EXPECT_EQ(must(joins.claim({.channel_type = 1, .token = 9}, start)), std::nullopt);
    EXPECT_EQ(must(joins.claim({.success = true, .channel_type = 4, .channel_name_id = 1030}, start)), Public{1030});
    // The same answer was ambiguous before. Now 1030 has been claimed, so 1028 is the only
    // candidate.
    EXPECT_EQ(must(joins.claim({.channel_type = 4}, start)), Public{1028});
}

TEST(PendingJoins, OnlyAnAnswerWithATokenMayTakeTwentySeconds)
{
    PendingJoins joins;
    joins.add(1, Public{1028}, start);
    // At exactly 20 s the guess fails, but the join remains for the token.
    EXPECT_EQ(must(joins.claim({.channel_type = 4}, start + 20s)), std::nullopt);
    EXPECT_EQ(must(joins.claim({.token = 1}, start + 20s)), Public{1028});
}

} // namespace
} // namespace sc2::chat

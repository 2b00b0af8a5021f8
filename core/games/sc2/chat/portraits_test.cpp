#include "core/games/sc2/chat/portraits.h"

#include "system/folders.h"
#include "system/testing/results.h"

#include <gtest/gtest.h>

namespace sc2::chat {
namespace {

constexpr Instant start{1h};

Bytes block_with(std::string const& after_marker)
{
    return hex("ff 06 14 06 14 f0 50 4f 52 54 01 " + after_marker);
}

Portraits wanting(std::uint64_t count)
{
    Portraits portraits({{3, PortraitRef{1, 2}}});
    for (std::uint64_t id = 0; id < count; ++id) {
        portraits.want_portrait({7, id});
        portraits.want_portrait({7, id});
    }
    return portraits;
}

TEST(Portraits, RewardIdIsReadFromTheBytesAfterThePortraitMarker)
{
    std::pair<char const*, std::optional<std::uint32_t>> const cases[] = {
        {"c3 12", 0x189},
        {"d3 12 34 ff", 0x1891A},
        {"b6", 3},
        {"00", 0},
        {"f1 ff ff ff ff", 0xFFFFFFFF},
        {"a5", {}},
        {"", {}},
        {"d3 12", {}},
        {"f2 00 00 00 00", {}},
    };
    for (auto const& [bytes, id] : cases)
        EXPECT_EQ(portrait_reward_id(block_with(bytes)), id) << bytes;
    EXPECT_EQ(portrait_reward_id(hex("b6 b6")), std::nullopt);
}

TEST(Portraits, TableIsReadFromItsFile)
{
    EXPECT_EQ(must(load_portrait_table(folders::resources())).at(4392615), PortraitRef::from_word(28 << 16 | 3));
    EXPECT_EQ(error_text(parse_portrait_table("1 2 3 # fine\n4 5\n")),
              R"(not a reward id, an atlas and a cell: "4 5")");
}

TEST(Portraits, LimitUnansweredReadsAndReadsPerSecond)
{
    auto portraits = wanting(30);
    auto const read_and_answer = [&](Instant now) {
        auto const reads = portraits.take_due_reads(now);
        EXPECT_TRUE(portraits.take_due_reads(now).empty());
        for (auto const& read : reads)
            portraits.on_answer({read.request_id, {ProfileReadResult::Cache{}}});
        return reads.size();
    };
    EXPECT_EQ(read_and_answer(start), 8);
    EXPECT_EQ(read_and_answer(start), 2);
    EXPECT_EQ(read_and_answer(start + 175ms), 3);
    EXPECT_EQ(read_and_answer(start + 1h), 8);
    EXPECT_EQ(read_and_answer(start + 1h), 2);
    EXPECT_EQ(read_and_answer(start + 2h), 7);
}

TEST(Portraits, UnansweredReadExpiresButItsLateAnswerIsUsed)
{
    auto portraits = wanting(9);
    auto const first = portraits.take_due_reads(start).front();
    EXPECT_FALSE(portraits.on_answer({first.request_id, {ProfileReadResult::Start{3}}}));
    EXPECT_TRUE(portraits.take_due_reads(start + 29s).empty());

    portraits.want_portrait(first.address);
    auto const later = portraits.take_due_reads(start + 30s);
    ASSERT_EQ(later.size(), 1);
    EXPECT_EQ(later[0].address.id, 8);

    EXPECT_TRUE(portraits.on_answer({first.request_id, {ProfileReadResult::Block{block_with("b6")}}}));
    EXPECT_FALSE(portraits.on_answer({first.request_id, {ProfileReadResult::Block{}}}));
    EXPECT_EQ(portraits.portrait_at(first.address), (PortraitRef{1, 2}));
}

} // namespace
} // namespace sc2::chat

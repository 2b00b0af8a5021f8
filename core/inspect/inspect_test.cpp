/*
 * Checks the built-in sample records and the filtered list made from a capture store. Both tests
 * use a TestClock, so that capture times are fixed and can be compared exactly. The store test
 * counts on sequence numbers that start at 0 and rise by one with each push.
 */
#include "core/inspect/inspect.h"

#include "system/testing/test_clock.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace inspect {
namespace {

TEST(SampleRecords, AreThreeJoins)
{
    struct Sample {
        char const* bytes;
        std::uint64_t bit_length;
        char const* name;
    };
    // Each letter less in the name saves 8 bits: 267, 259, 251. The first sample's 34 bytes have
    // 272 bits, so 5 bits of padding follow its content.
    constexpr Sample samples[] = {
        {"5b15020304202222221144444422090000000000080347656e6572616c1424466804", 267, "General"},
        {"5b55060708302222221144444422090000000000080241726361646554accef100", 259, "Arcade"},
        {"5b950a0b0c4022222211444444220900000000000801436f2d6f709c35577904", 251, "Co-op"},
    };
    auto const records = sample_records(TestClock());
    ASSERT_EQ(records.size(), std::size(samples));
    for (auto record = records.begin(); auto const& sample : samples) {
        EXPECT_EQ(to_hex(record->payload), sample.bytes);
        EXPECT_EQ(record->bit_length, sample.bit_length);
        EXPECT_EQ(record->service + " " + record->summary, "Chat JoinNotify2");
        EXPECT_EQ(record->captured.captured_at_ms, 1'700'000'000'000u);
        EXPECT_EQ(std::ranges::count(record->fields, sample.name, &InspectedField::value), 1);
        ++record;
    }
}

TEST(InspectedRecords, LeaveOutUndecodableRecordsAndKeepSequenceNumbers)
{
    TestClock const clock;
    CaptureStore store(clock);
    store.push(HttpCapture{.method = "GET", .target = "/a"});
    store.push(NativeCapture{{0x1B, 0x00}, {.command_id = 27}, 16});
    // After the 11 bits of routing only 5 are left, too few for a join.
    store.push(NativeCapture{{0x5B, 0x15}, {5, 27}, 16});
    store.push(BgsCapture{});

    auto const records = inspected_records_since({}, store);
    ASSERT_EQ(records.size(), 2u);
    EXPECT_EQ(records[1].captured.sequence, 3u);
    EXPECT_EQ(records[1].captured.captured_at_ms, 1'700'000'000'000u);
    // Number 0 itself is left out, and 1 and 2 don't decode, so only 3 remains.
    EXPECT_EQ(inspected_records_since(0, store).size(), 1u);
    EXPECT_TRUE(inspected_records_since(3, store).empty());
}

} // namespace
} // namespace inspect

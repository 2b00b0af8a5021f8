// Every run uses the same inputs. To test new random inputs, use a build with sanitizers:
//
//     core_test --gtest_filter='RecordFuzz*' --gtest_shuffle --gtest_repeat=100

#include "core/games/sc2/native/records/debug_text.h"
#include "core/games/sc2/native/records/testing/specimens.h"
#include "system/testing/seeded_random.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace sc2::testing {
namespace {

constexpr int inputs_per_specimen = 150;
constexpr std::size_t header_bits = 11;

/// Decodes the bytes and returns the first problem, or an empty text.
std::string_view fault_in(ByteView bytes)
{
    auto const both = decode_both_ways(bytes);
    if (!both.agree())
        return "live and traced decoding differ";
    if (!both.live)
        return "";
    if (debug_fmt(*both.live).find('\n') != std::string::npos)
        return "the debug text has more than one line";
    auto const lies_outside = [&](inspect::FieldTrace const& field) {
        return field.start_bit < header_bits || field.start_bit > field.end_bit || field.end_bit > both.traced_end;
    };
    if (std::ranges::any_of(both.traced->fields, lies_outside))
        return "a traced field lies outside the record";
    return "";
}

/// Keeps the route and damages the rest of the record in one of three ways.
Bytes mutated(Bytes bytes, SeededRandom& random)
{
    switch (random.below(3)) {
    case 0: bytes.resize(2); [[fallthrough]];
    case 1: append(bytes, random.noise(600));
    }
    for (auto flips = 1 + random.below(6); flips > 0; --flips) {
        auto const bit = header_bits + random.below(8 * bytes.size() - header_bits);
        bytes[bit / 8] ^= 1 << bit % 8;
    }
    // Without spare capacity, the sanitizer detects any read beyond the last byte.
    bytes.shrink_to_fit();
    return bytes;
}

TEST(RecordFuzz, LiveAndTracedDecodersAgreeOnDamagedRecords)
{
    SeededRandom random(GTEST_FLAG_GET(shuffle) ? ::testing::UnitTest::GetInstance()->random_seed() : 1);
    for (auto const& specimen : specimens()) {
        for (int input = 0; input < inputs_per_specimen; ++input) {
            auto const bytes = mutated(specimen.bits.written(), random);
            ASSERT_EQ(fault_in(bytes), "") << to_hex(bytes);
        }
    }
}

} // namespace
} // namespace sc2::testing

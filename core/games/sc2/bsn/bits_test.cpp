/*
 * Pins down the bit order of BitWriter and BitReader, and the ranged integers built on them. Where
 * the place of a value matters, a test writes a few leading bits first so that the value crosses a
 * byte boundary, then compares the bytes as hex. The bytes don't record field widths, so reads
 * must repeat the widths and order of the writes. Refused calls are checked by their message or
 * error kind.
 */
#include "core/games/sc2/bsn/bits.h"

#include "system/testing/results.h"

#include <gtest/gtest.h>

namespace sc2::bsn {
namespace {

constexpr std::uint64_t largest = ~std::uint64_t{0};

BsnRange in_bits(std::uint64_t width, Int128 minimum, Int128 maximum)
{
    return {BsnRange::Encoding::BitWidth, width, minimum, maximum};
}

TEST(BsnBits, IntegersAreSplitAtByteBoundariesMostSignificantPartFirst)
{
    struct Case {
        std::uint64_t lead, lead_width, value, width;
        char const* bytes;
    };
    // A byte fills from its low bits upward, but each piece of an integer takes the highest bits
    // not sent yet. After three lead bits, 0x2B (101011) puts 10101 above them, giving 0xa8, and
    // its last bit in the next byte, giving 0x01.
    constexpr Case cases[] = {
        {0, 0, 0x1234, 16, "1234"},
        {0, 3, 0x2B, 6, "a801"},
        {0, 3, 0xA5, 8, "a005"},
        {1, 1, 0x1234, 16, "131a00"},
        {0, 3, 0x8000'0000'0000'0001, 64, "800000000000000001"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.bytes);
        BitWriter writer;
        must(writer.write_bits(c.lead, c.lead_width));
        must(writer.write_bits(c.value, c.width));
        EXPECT_EQ(to_hex(writer.bytes()), c.bytes);

        auto const bytes = hex(c.bytes);
        BitReader reader(bytes);
        EXPECT_EQ(must(reader.read_bits(c.lead_width)), c.lead);
        EXPECT_EQ(must(reader.read_bits(c.width)), c.value);
    }
}

TEST(BsnBits, EveryWidthReadsBackAtEveryOffset)
{
    for (std::uint64_t offset = 0; offset < 8; ++offset) {
        for (std::uint64_t width = 1; width <= 64; ++width) {
            // Keeps the top `width` bits of the pattern. `width` starts at 1 because a shift by 64
            // is undefined.
            auto const value = 0xDEAD'BEEF'0123'4567 >> (64 - width);
            BitWriter writer;
            // Ones on both sides of the value make a read that strays into neighbouring bits
            // return a wrong number.
            must(writer.write_bits((1u << offset) - 1, offset));
            must(writer.write_bits(value, width));
            auto const filler = bits_to_byte_boundary(writer.position());
            must(writer.write_bits((1u << filler) - 1, filler));

            auto reader = must(BitReader::create(writer.bytes(), offset + width, offset));
            EXPECT_EQ(must(reader.read_bits(width)), value) << width << " bits at " << offset;
            // The limit is exactly the end of the value, and a read of no bits must still succeed
            // there.
            EXPECT_EQ(must(reader.read_bits(0)), 0u);
        }
    }
}

TEST(BsnBits, BytesStartAtTheCurrentBitOrAtTheNextByteBoundary)
{
    // Unpadded bytes are split low part first, unlike integers: 0xa5 (101 00101) puts 00101 above
    // the three bits, giving 0x28, then 101 in the next byte.
    for (auto const& [is_padded, expected] : {std::pair{false, "2805"}, std::pair{true, "00a5"}}) {
        BitWriter writer;
        must(writer.write_bits(0, 3));
        writer.write_byte_aligned(hex("a5"), is_padded);
        EXPECT_EQ(to_hex(writer.bytes()), expected);

        auto reader = must(BitReader::create(writer.bytes(), std::nullopt, 3));
        EXPECT_EQ(must(reader.read_byte_aligned(1, is_padded)), hex("a5"));
        EXPECT_EQ(reader.position(), writer.position());
    }
}

TEST(BsnBits, ReaderStopsAtItsLimit)
{
    auto const bytes = hex("ffffff");
    auto reader = must(BitReader::create(bytes, 20, 8));
    EXPECT_EQ(error_text(reader.read_bits(13)), "incomplete frame: need 13 bits at position 8, only 12 remain");
    EXPECT_EQ(error_text(reader.read_byte_aligned(2)), "incomplete frame: need 16 bits at position 8, only 12 remain");
    EXPECT_EQ(reader.read_bits(65).error().detail(), "integer fields wider than 64 bits are unsupported");
    EXPECT_EQ(reader.read_byte_aligned(largest).error().detail(), "byte count overflows");
    // 2^61 bytes are 2^64 bits, a count that would wrap to 0 in 64-bit arithmetic and look
    // satisfiable.
    EXPECT_TRUE(reader.read_byte_aligned(std::uint64_t{1} << 61).error().is(CoreError::IncompleteFrame));
    EXPECT_EQ(reader.position(), 8u);
    // A bit vector is consumed until the data run out, so the failure is reported at the limit,
    // not at bit 8. This has to follow the position check above.
    EXPECT_EQ(reader.read_bit_vector(largest).error().detail(), "need 1 bits at position 20, only 0 remain");

    EXPECT_EQ(BitReader::create(bytes, 25, 0).error().detail(), "bit count is outside the supplied buffer");
    EXPECT_EQ(error_text(BitReader::create(bytes, 20, 21)), "incomplete frame: seek to bit 21, only 20 buffered");
}

TEST(BsnBits, RangedIntegersAreSentAsDistanceFromTheMinimum)
{
    BsnRange const fixed{BsnRange::Encoding::Fixed, 0, 7, 9};
    BitWriter writer;
    // -8 is sent as 0 and 4 as 12, one nibble each, which gives 0xc0. The fixed range between them
    // takes no bits.
    must(write_ranged_integer(writer, in_bits(4, -8, 7), -8));
    must(write_ranged_integer(writer, fixed, 7));
    must(write_ranged_integer(writer, in_bits(4, -8, 7), 4));
    EXPECT_EQ(to_hex(writer.bytes()), "c0");

    auto const refusal = [&](BsnRange range, Int128 value) {
        return write_ranged_integer(writer, range, value).error().detail();
    };
    EXPECT_EQ(refusal(in_bits(4, -8, 7), -9), "value -9 is outside BSN range [-8, 7]");
    EXPECT_EQ(refusal(in_bits(3, 0, 9), 9), "value 9 does not fit in 3 bits");
    // The distance from -1 to `largest` is 2^64, one more than 64 bits can hold.
    EXPECT_EQ(refusal(in_bits(64, -1, largest), largest), "ranged BSN value exceeds 64 bits");
    EXPECT_EQ(refusal(fixed, 8), "fixed BSN range received a different value");

    BitReader reader(writer.bytes());
    EXPECT_TRUE(must(read_ranged_integer(reader, fixed)) == 7);
    // The first nibble decodes to -8, which can't be a length. It is consumed all the same, so the
    // next read gets the 12.
    EXPECT_EQ(read_ranged_length(reader, in_bits(4, -8, 7)).error().detail(),
              "decoded BSN length does not fit this platform");
    EXPECT_EQ(read_ranged_integer(reader, in_bits(4, 0, 9)).error().detail(),
              "decoded value 12 exceeds BSN range maximum 9");
}

} // namespace
} // namespace sc2::bsn

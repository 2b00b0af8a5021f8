/*
 * Checks the frame format against literal bytes, then against damaged input. The fixed cases pin
 * down field order, unknown fields and error texts. The last test cuts and alters one valid frame
 * to show that whatever still decodes keeps its header through another round.
 */
#include "core/classic/frame.h"

#include "system/testing/results.h"
#include "system/testing/seeded_random.h"

#include <gtest/gtest.h>

namespace classic {
namespace {

// The header has 26 bytes (00 1A) and states a body of two (28 02), which is the 08 09 at the end.
Bytes const join_of_channel_9 =
    hex("00 1A 08 E0 CC F1 80 05 10 D1 AB C5 A0 07 18 03 20 F1 C9 88 B4 09 28 02 30 00 48 00 08 09");

TEST(ClassicFrames, ARequestHasItsFieldsInOrder)
{
    auto header = ClassicHeader::request({0x501C6660, 0x741155D1}, 3);
    EXPECT_EQ(to_bytes(must(ClassicFrame::encode(header, hex("08 09")))), join_of_channel_9);

    auto const frame = must(ClassicFrame::decode(join_of_channel_9));
    // `encode` set the size only in its own copy of the header.
    header.body_size = 2;
    EXPECT_EQ(frame.header, header);
    EXPECT_EQ(to_bytes(frame.body), hex("08 09"));
}

TEST(ClassicFrames, AHeaderKeepsUnknownFieldsAndWritesThemLast)
{
    // Field 4 as bytes, the token twice, a fixed32 field 7, a boolean of value 5 and a tag.
    auto const header = must(ClassicHeader::decode(hex("22 01 AA 08 01 10 02 18 09 18 03 3D 01020304 48 05 62 01 54")));
    EXPECT_FALSE(header.routing_id);
    // The second token, 3, has replaced 9, the boolean 5 has become 1, and fields 4 and 7 have
    // moved to the end.
    EXPECT_EQ(header.encode(), hex("08 01 10 02 18 03 48 01 62 01 54 22 01 AA 3D 01020304"));
}

TEST(ClassicFrames, AreRejectedIfMalformed)
{
    // In the fourth case, 80 80 80 80 10 is 4294967296, one more than 32 bits can hold.
    std::pair<char const*, char const*> const cases[] = {
        {"00", "RPC frame is shorter than its two-byte length prefix"},
        {"00 07 08 01", "RPC header length 7 exceeds 2 available bytes"},
        {"00 02 08 01", R"(classic header is missing required fields ["method_id", "token"])"},
        {"00 0A 08 01 10 02 18 80 80 80 80 10", "classic header token exceeds uint32"},
        {"00 08 08 01 10 02 18 03 28 02 FF", "header body size 2 does not match 1 bytes"},
    };
    for (auto const& [frame, text] : cases)
        EXPECT_EQ(error_text(ClassicFrame::decode(hex(frame))), std::string("classic protocol error: ") + text);

    EXPECT_EQ(ClassicFrame::encode({.body_size = 1}, {}).error().detail(), "header body size 1 does not match 0 bytes");
    EXPECT_EQ(ClassicFrame::encode({.request_tag = Bytes(65536)}, {}).error().detail(),
              "encoded RPC header exceeds uint16 length");
}

TEST(ClassicFrames, AreRejectedIfTruncatedAndRoundTripIfAccepted)
{
    // Each cut leaves an incomplete prefix or header, or a body shorter than the stated two bytes.
    for (std::size_t size = 0; size < join_of_channel_9.size(); ++size)
        EXPECT_FALSE(ClassicFrame::decode(to_bytes(ByteView(join_of_channel_9).first(size)))) << size;

    SeededRandom random;
    for (int round = 0; round < 5000; ++round) {
        auto damaged = join_of_channel_9;
        // Overwrites up to eight bytes, since a position may be drawn twice.
        for (int count = 0; count <= round % 8; ++count) {
            auto const [where, what] = random.bytes<2>();
            damaged[where % damaged.size()] = what;
        }
        if (auto const frame = ClassicFrame::decode(damaged)) {
            // Compares headers and not bytes, because encoding may reorder fields and normalises
            // the boolean.
            ASSERT_EQ(must(ClassicHeader::decode(frame->header.encode())), frame->header) << to_hex(damaged);
        }
    }
}

} // namespace
} // namespace classic

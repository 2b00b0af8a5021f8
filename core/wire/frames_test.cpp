#include "core/wire/frames.h"

#include "system/testing/results.h"
#include "system/testing/seeded_random.h"

#include <gtest/gtest.h>

namespace wire::frames {
namespace {

TEST(Frames, MatchTheMaskedExampleOfTheStandard)
{
    Bytes frame;
    must(encode_frame(frame, as_bytes("Hello"), Opcode::Text, 0x3d21fa37));
    EXPECT_EQ(frame, hex("81 85 37 fa 21 3d 7f 9f 4d 51 58"));
}

TEST(Frames, RoundTripWithTheShortestLengthField)
{
    std::pair<std::size_t, char const*> const cases[] = {
        {0, "82 80"}, {125, "82 fd"}, {126, "82 fe 007e"}, {65'535, "82 fe ffff"}, {65'536, "82 ff 0000000000010000"},
    };
    SeededRandom random;
    for (auto const& [size, head] : cases) {
        SCOPED_TRACE(size);
        Bytes payload(size);
        random.fill(payload);
        auto expected = hex(std::string(head) + "01 02 03 04");
        for (std::size_t i = 0; i < size; ++i)
            expected.push_back(static_cast<std::uint8_t>(payload[i] ^ (i % 4 + 1)));

        Bytes frame;
        must(encode_frame(frame, payload, Opcode::Binary, 0x04030201));
        EXPECT_EQ(frame, expected);

        EXPECT_FALSE(must(decode_frame(std::span(frame).first(frame.size() - 1))));
        auto const decoded = must(decode_frame(frame)).value();
        EXPECT_EQ(to_bytes(decoded.payload), payload);
        EXPECT_EQ(decoded.size, frame.size());
    }
}

TEST(Frames, WithAnInvalidHeaderAreRejected)
{
    std::pair<char const*, char const*> const cases[] = {
        {"c2 00", "reserved frame bits are set"},
        {"82 7f 8000000000000000", "invalid 64-bit payload length"},
        {"09 00", "invalid control frame"},
        {"89 7e 007e", "invalid control frame"},
        {"82 7f 0000000001000001", "frame of 16777217 bytes exceeds the limit of 16777216"},
    };
    for (auto const& [head, text] : cases) {
        auto bytes = hex(head);
        EXPECT_EQ(error_text(decode_frame(bytes)), std::string("transport error: ") + text);
    }
    Bytes out;
    EXPECT_EQ(error_text(encode_frame(out, Bytes(126), Opcode::Pong, 1)),
              "transport error: control frames may carry 125 bytes at most");
}

} // namespace
} // namespace wire::frames

#include "core/wire/protobuf.h"

#include "system/testing/results.h"
#include "system/testing/seeded_random.h"

#include <gtest/gtest.h>

namespace proto {
namespace {

using Texts = std::vector<std::string>;

Bytes sample()
{
    Bytes message;
    put_varint(message, 1, 150);
    put_bytes(message, 2, as_bytes("a\"b"));
    put_fixed32(message, 16, 1);
    put_fixed64(message, 3, 2);
    put_bytes(message, 1, as_bytes("\t"));
    put_varint(message, 4, 1ull << 63);
    return message;
}

TEST(Protobuf, WritesAndReadsEveryKindOfField)
{
    auto const message = sample();
    EXPECT_EQ(message, hex("089601 1203612262 850101000000 190200000000000000 0a0109 2080808080808080808001"));
    EXPECT_EQ(describe_fields(message), (Texts{"1=varint 150", R"(2=text "a\"b")", "16=fixed32 1", "3=fixed64 2",
                                               "1=1 bytes", "4=varint 9223372036854775808"}));
    EXPECT_EQ(find_varint_field(message, 1), 150u);
    EXPECT_EQ(as_text(find_bytes_field(message, 2).value()), "a\"b");
    EXPECT_FALSE(find_bytes_field(message, 1)) << "only the first field 1 counts";
}

TEST(Protobuf, ReportsEachErrorAndThenEnds)
{
    constexpr std::pair<char const*, char const*> cases[] = {
        {"00 01", "field zero at offset 0"},
        {"0b 01", "unsupported wire type 3 for field 1 at offset 0"},
        {"808080808001", "field number at offset 0 exceeds u32"},
        {"08 96", "truncated varint"},
        {"08 80808080808080808002", "varint exceeds 64 bits"},
        {"08 8080808080808080808001", "varint exceeds ten bytes"},
        {"15 010203", "truncated fixed field 2"},
        {"1a ffffffffffffffffff01 00", "truncated bytes field 3"},
    };
    for (auto const& [digits, text] : cases) {
        auto const message = hex(digits);
        FieldReader reader(message);
        EXPECT_EQ(error_text(reader.next_field()), std::string("classic protocol error: ") + text);
        EXPECT_FALSE(must(reader.next_field()));
    }
}

TEST(Protobuf, ReadsTheCompleteFieldsOfATruncatedMessage)
{
    auto const message = sample();
    auto const whole = describe_fields(message);
    for (std::size_t size = 0; size < message.size(); ++size) {
        auto texts = describe_fields(to_bytes(std::span(message).first(size)));
        std::erase(texts, "<malformed>");
        EXPECT_EQ(texts, Texts(whole.begin(), whole.begin() + std::ssize(texts))) << size;
    }

    SeededRandom random;
    for (int round = 0; round < 5000; ++round) {
        auto const noise = random.noise(24);
        ASSERT_LE(describe_fields(noise).size(), noise.size());
    }
}

} // namespace
} // namespace proto

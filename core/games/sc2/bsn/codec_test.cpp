/*
 * Runs the BSN decoder and encoder against a small schema written as text, with bit patterns laid
 * out by hand. The fixture builds a protocol from that schema, and its helpers decode, trace or
 * encode a value whose body starts at bit 11 of a record. Expected traces and error messages
 * contain absolute bit positions, so a change to the schema or to a pattern shifts them. Encoded
 * records are compared byte for byte with the hand-made ones, which ties both directions to the
 * same layout.
 */
#include "core/games/sc2/bsn/codec.h"

#include "core/games/sc2/bsn/testing/trial_protocol.h"
#include "core/games/sc2/native/records/testing/record_bits.h"
#include "system/testing/results.h"

#include <gtest/gtest.h>

namespace sc2::bsn {
namespace {

using testing::RecordBits;

// These numbers must match the ids in `trial_types`, because the tests look types up by id.
constexpr TypeId every_kind = 900'001;
constexpr TypeId shuffled = 900'002;
constexpr TypeId secretive = 900'003;
constexpr TypeId reflected = 900'004;
constexpr TypeId digits = 900'005;
constexpr TypeId chain = 900'008;
constexpr TypeId unknown = 900'009;
constexpr TypeId pick = 900'010;
constexpr TypeId size = 900'011;

// A `wire: generated` pair is a member's position and the number of filler bits before it, so
// Shuffled sends m_c after 5 bits, m_a after 40 and m_b directly after m_a. Secretive has no wire
// line. Digit has a maximum of 9 in 4 bits, which leaves 10 to 15 encodable but invalid. Chain
// contains itself, so its data alone decide how deep it goes.
constexpr std::string_view trial_types = R"(
EveryKind (id 900001) (Struct)
- 0 m_flag: (Bool)
- 2 : (FourCc)
- 3 m_error: Battlenet::Error::Code
- 4 m_list: (Array, count 1..4 in 2 bits)
  - element: Size (id 900011) (Enum 1..4 in 2 bits)
    - values: SMALL 1, LARGE 4
- 5 m_pick: Pick (id 900010) (Choice, tags 0..7 in 3 bits)
  - 3 nothing: (Void)
  - 7 ratio: (Float32)
- 6 m_text: (Optional)
  - content: (String, 0..32 characters (6 bits))
- 7 m_bits: (BitArray, fixed 3)
- 8 m_blob: (Blob, fixed 1)

Shuffled (id 900002) (Struct, Obfuscated)
- -3 m_a: Battlenet::u8
- -2 m_b: (Optional)
  - content: Secretive (id 900003) (Struct, Obfuscated)
    - 0 m_on: (Bool)
- -1 m_c: Battlenet::u8
- wire: generated (2, 5), (0, 40), (1, 0)

Reflected (id 900004) (Struct, Obfuscated)
- 0 m_inner: Secretive
- wire: verified reflection

Digits (id 900005) (Struct)
- 0 m_all: (id 900006) (Array, count 0..3 in 2 bits)
  - element: Digit (id 900007) (Integer 0..9 in 4 bits)

Chain (id 900008) (Optional)
- content: Chain

Unknown (id 900009) (Struct): members unknown
)";

class BsnCodec : public ::testing::Test {
protected:
    static RecordBits record() { return {0, 0}; }
    static BitReader body_of(RecordBits const& bits)
    {
        // Skips the 11 bits that `record()` has in front of the body. `encode_request` with the
        // same {0, 0} produces them too, so whole records can be compared.
        return must(BitReader::create(bits.written(), bits.size(), 11));
    }

    CoreResult<BsnValue> decoded(TypeId type, RecordBits const& bits, Reflection reflection = Reflection::Refused)
    {
        auto reader = body_of(bits);
        return decode_value(protocol, reader, type, reflection);
    }

    std::string traced(TypeId type, RecordBits const& bits)
    {
        auto reader = body_of(bits);
        // Starts with a newline because the expected raw strings begin on the line after their
        // opening quote.
        std::string text = "\n";
        for (auto const& field : must(decode_value_traced(protocol, reader, type)).traces)
            text += fmt::format("{} {} {}..{} {}: {}\n", field.depth, field.path, field.start_bit, field.end_bit,
                                field.type_label, field.value);
        return text;
    }

    BsnValue built(TypeId type, Draft draft) { return must(build(protocol.metadata(), type, std::move(draft))); }
    CoreResult<Bytes> encoded(TypeId type, BsnValue const& value)
    {
        return protocol.encode_request({0, 0}, type, value);
    }

    NativeProtocol protocol = must(testing::protocol_with(trial_types));
};

TEST_F(BsnCodec, EveryKindIsReadTracedAndWrittenBack)
{
    auto bits = record();
    // The list count 1 is a distance from the minimum 1, so two elements follow; their bits 0 and
    // 3 mean the enum values 1 and 4.
    bits.bits(1, 1).bits(32, fourcc("enUS")).bits(16, 3).bits(2, 1).bits(2, 0).bits(2, 3);
    // The text length takes 8 bits, not the 6 given for characters, and counts the two bytes of
    // "é". From bit 102 it ends at 110, two bits pad to 112, and the text ends at 128. The fixed
    // bit array and blob send no length.
    bits.bits(3, 7).bits(32, 0x3FC0'0000).bits(1, 1).text(8, "é").bits(3, 5).bytes(hex("ff"));

    EXPECT_EQ(traced(every_kind, bits), R"(
0 value 11..144 struct: type #900001
1 value.m_flag 11..12 bool: true
1 value.#2 12..44 fourcc: enUS
1 value.m_error 44..60 Battle.net error: ERROR_DENIED (Battle.net error 3)
1 value.m_list 60..66 array: 2 items
2 value.m_list[0] 62..64 enum: 1
2 value.m_list[1] 64..66 enum: 4
1 value.m_pick 66..101 choice: variant 7
2 value.m_pick.variant[7] 69..101 float32: 1.5
1 value.m_text 101..128 optional: present
2 value.m_text.value 102..128 string: é
1 value.m_bits 128..131 bit array: 3 bits
1 value.m_blob 131..144 blob: 1 bytes
)");
    EXPECT_EQ(must(encoded(every_kind, must(decoded(every_kind, bits)))), bits.written());

    // Cuts the record at each bit of the body. The error must stay IncompleteFrame and its text
    // must end with the reader's own message, with no type or field appended, so that a caller can
    // still tell a short record from a malformed one.
    for (std::uint64_t cut = 11; cut < bits.size(); ++cut) {
        auto const error = decode_value_at(protocol, every_kind, bits.written(), cut, 11).error();
        EXPECT_TRUE(error.is(CoreError::IncompleteFrame)) << cut;
        EXPECT_TRUE(error.detail().ends_with("remain")) << cut;
    }
}

TEST_F(BsnCodec, WireLayoutDoesNotChangeTheMemberOrderOfTheValue)
{
    // The filler is all ones here, which the encoder wouldn't send for this record; the decoder
    // accepts any content.
    auto const bits = record().bits(5, 0x1F).bits(8, 30).bits(40, 0xFFFF).bits(8, 10).bits(1, 0);
    EXPECT_EQ(must(decoded(shuffled, bits)),
              built(shuffled, members({{"m_a", 10}, {"m_b", BsnValue{BsnOptional{}}}, {"m_c", 30}})));
    EXPECT_EQ(traced(shuffled, bits), R"(
0 value 11..73 struct: type #900002
1 value.filler_before_m_c 11..16 filler bits: ignored
1 value.m_c 16..24 integer: 30
1 value.filler_before_m_a 24..64 filler bits: ignored
1 value.m_a 64..72 integer: 10
1 value.m_b 72..73 optional: none
)");

    // The filler starts as 3, the number of members. Adding the first byte, 0x40, and rotating by 8 bits gives 0x4300.
    // Adding the next two bytes, 0x1e00, and rotating again gives 0x610000.
    auto const sent = record().bits(5, 0).bits(8, 30).bits(40, 0x61'0000).bits(8, 10).bits(1, 0);
    // m_b is left out of the draft, so its default, an absent optional, is sent as a single 0 bit.
    EXPECT_EQ(must(encoded(shuffled, built(shuffled, members({{"m_a", 10}, {"m_c", 30}})))), sent.written());
}

// Both cases use three members and 32 bits, so the difference in the filler comes only from the
// bytes already written. An empty writer is valid too and doesn't give a zero filler.
TEST(BsnFiller, IsComputedFromTheLastWholeBytes)
{
    for (auto const& [before, after] : {std::pair{"", "fffffcff"}, std::pair{"01020304", "0102030403060704"}}) {
        BitWriter writer;
        writer.write_byte_aligned(hex(before));
        must(Filler(3).write(writer, 32));
        EXPECT_EQ(to_hex(writer.bytes()), after);
    }
}

TEST_F(BsnCodec, ObfuscatedStructWithoutAVerifiedWireOrderIsRefused)
{
    auto const on = record().bits(1, 1);
    EXPECT_EQ(decoded(secretive, on).error().detail(),
              "type Secretive (#900003) is marked Obfuscated; reflection order is not a wire layout, and no custom "
              "codec or verified-reflection registration is installed; type Secretive (#900003, Struct), bits 11..11");
    EXPECT_TRUE(decoded(secretive, on, Reflection::Allowed));
    // The inner Secretive has no layout of its own, but the verified reflection of the enclosing
    // type covers it, even though the caller passes `Refused`.
    EXPECT_TRUE(decoded(reflected, on));

    // `Reflection::Allowed` doesn't apply to the members of a type with its own wire layout.
    EXPECT_FALSE(decoded(shuffled, record().zeros(61).bits(2, 3), Reflection::Allowed));
    EXPECT_FALSE(
        encoded(shuffled, built(shuffled, members({{"m_a", 1}, {"m_b", members({{"m_on", true}})}, {"m_c", 1}}))));
}

TEST_F(BsnCodec, ErrorsContainTypeFieldAndBitPosition)
{
    // Two digits follow the count. The second starts at 11 + 2 + 4 = 17, and its 12 fits in 4 bits
    // but exceeds 9. Places are listed from the innermost outward.
    EXPECT_EQ(decoded(digits, record().bits(2, 2).bits(4, 9).bits(4, 12)).error().detail(),
              "decoded value 12 exceeds BSN range maximum 9; type Digit (#900007, Integer), bits 17..21; "
              "array element [1]; type unnamed (#900006, Array), bits 11..21; "
              "field m_all of Digits (#900005); type Digits (#900005, Struct), bits 11..21");
    EXPECT_TRUE(
        decoded(pick, record().bits(3, 5)).error().detail().starts_with("decoded choice index 5 is not declared"));
    EXPECT_TRUE(decoded(unknown, record())
                    .error()
                    .detail()
                    .starts_with("the members of type Unknown (#900009) are unknown to the schema"));
}

TEST_F(BsnCodec, NestingDepthIsLimited)
{
    // Each set bit means "present" and opens another level, so only the depth limit stops the
    // recursion before millions of calls. No places are appended, because the decoder adds them to
    // BsnWire errors only.
    EXPECT_EQ(decode_value_at(protocol, chain, Bytes(1'000'000, 0xFF)).error().detail(),
              "BSN types nest deeper than 128 levels");
}

TEST_F(BsnCodec, InvalidUtf8IsRepairedInsteadOfRefused)
{
    auto const line = must(protocol.metadata().type_id_named("Battlenet::Chat::Line"));
    // 0x80 is a continuation byte without a lead byte, so it becomes U+FFFD while its neighbours
    // are kept.
    EXPECT_EQ(value_text(must(decoded(line, record().text(10, "a\x80z")))), "a\uFFFDz");
}

TEST_F(BsnCodec, EncoderRefusesValuesThatDoNotMatchTheType)
{
    auto const flags = must(protocol.metadata().type_id_named("Battlenet::Client::Toon::ClientProgramFlags"));
    struct Case {
        TypeId type;
        BsnValue value;
        char const* refusal;
    };
    // Several values are wrong only in one detail: the enum value 2 lies within 1..4 but isn't
    // declared, and 15 bytes hold 120 bits, not 128. The empty struct fails because an array has
    // no default.
    Case const cases[] = {
        {size, {Int128{2}}, "enum value 2 is not declared by type 900011"},
        {size, {true}, "integer BSN value must be integer"},
        {pick, make_choice(5, {}), "choice index 5 is not declared by type 900010"},
        {pick, make_choice(3, {true}), "void BSN value has the wrong type"},
        {digits, {BsnStruct{}}, "required BSN field of type 900006 is missing"},
        {shuffled, {}, "BSN struct value must be a struct"},
        {flags, {BsnBitArray{Bytes(15), 128}}, "bit-array length is outside its supplied buffer"},
        {unknown, {BsnStruct{}}, "the members of type Unknown (#900009) are unknown to the schema"},
    };
    for (auto const& c : cases)
        EXPECT_EQ(error_text(encoded(c.type, c.value)), std::string("bsn protocol error: ") + c.refusal);
}

TEST_F(BsnCodec, FieldsAreMatchedByIndexAndTheLaterOneWins)
{
    // Index 0 occurs twice and the second value, true, is sent despite its foreign name. Index 9
    // matches no member and is ignored despite the right name.
    BsnStruct const fields{secretive, {{0, "m_on", {false}}, {0, "any name", {true}}, {9, "m_on", {false}}}};
    EXPECT_EQ(must(encoded(secretive, {fields})), record().bits(1, 1).written());
}

TEST_F(BsnCodec, DraftMustMatchItsType)
{
    auto const refusal = [&](TypeId type, Draft draft) {
        return build(protocol.metadata(), type, std::move(draft)).error().detail();
    };
    EXPECT_EQ(refusal(digits, members({{"m_none", 1}})), "BSN struct 900005 has no field named m_none");
    EXPECT_EQ(refusal(pick, members({})), "BSN type 900010 is not a struct");
    EXPECT_EQ(refusal(pick, elements({})), "BSN type 900010 is not an array");
    // Variant names are case-sensitive: the schema declares `ratio`.
    EXPECT_EQ(refusal(pick, alternative("Ratio")), "BSN choice 900010 has no variant named Ratio");
}

} // namespace
} // namespace sc2::bsn

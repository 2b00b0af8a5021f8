/*
 * Checks how native records become rows, and how decoded values become JSON or rows. Most of the
 * dissection tests write a record bit by bit, pass it through `received`, and compare the rows as
 * text or look one up by its path. Two of them load a changed schema, which gives members to a
 * type that the built-in one leaves unknown. The tests of values need no captured bits: they build
 * the decoded values directly.
 */
#include "core/inspect/native_record.h"

#include "core/games/sc2/metadata/schema.h"
#include "core/games/sc2/native/protocol.h"
#include "core/games/sc2/native/records/testing/specimens.h"
#include "core/inspect/native_values.h"
#include "core/inspect/testing/rows.h"
#include "system/strings.h"
#include "system/testing/results.h"
#include "system/testing/seeded_random.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

#include <cmath>

namespace inspect {
namespace {

using sc2::BsnValue;
using sc2::NativeProtocol;
using sc2::testing::RecordBits;

// Reads the routing header back from the written bits, so that the capture's routing matches them.
// If there is no record, `value` throws and the test fails.
InspectedRecord received(RecordBits const& bits, NativeProtocol const& protocol = NativeProtocol::builtin())
{
    sc2::bsn::BitReader reader(bits.written());
    auto const header = must(sc2::native::read_routing_header(reader));
    return inspect_native({bits.written(), header, bits.size()}, protocol).value();
}

TEST(NativeDissection, ShowsRouteFieldsAndPadding)
{
    auto const record = received(RecordBits(5, 11).bits(32, 17).text(10, "hi").bits(3, 2));
    EXPECT_EQ(record.message_name, "Battlenet::Client::Chat::MessageRecv");
    auto rows = record.fields;
    // The row of an empty struct shows its type number, which changes with the schema.
    std::erase_if(rows, [](auto const& row) { return row.path == "payload.message"; });
    // The header ends at bit 11, so the handle takes 11..43. The 10 bits of text length end at 53,
    // and the two letters start at the next whole byte, bit 56, and end at 72. The index ends at
    // 75, which leaves 5 bits of 10 bytes as padding. The payload still says 4 fields, as it
    // counts the removed row.
    EXPECT_EQ(rows_text(rows), R"(route = slot 5, command 11 (routing header) 0..11 routing
 route.command_id = 11 (uint6) 0..6 routing
 route.service_present = true (bool) 6..7 routing
 route.service_slot = 5 (uint4) 7..11 routing
payload = 4 fields (ChatMessage) 11..75
 payload.member_handle = 17 (integer) 11..43
 payload.m_body = hi (string) 43..72
 payload.channel_index = 2 (integer) 72..75
padding = ignored (unused bits) 75..80 padding
)");
}

TEST(NativeDissection, KeepsEveryFieldOfEveryTypedRecordInsideItsParent)
{
    for (auto const& specimen : sc2::testing::specimens()) {
        auto const record = received(specimen.bits);
        EXPECT_EQ(stray_rows(record), "") << specimen.name << "\n" << rows_text(record.fields);
        // The outer key of the JSON must name the alternative that the variant holds.
        EXPECT_EQ(must(to_json(specimen.record)).begin().key(), sc2::variant_name(specimen.record));
    }
}

TEST(NativeDissection, MarksUnverifiedLayoutsAndShowsUntracedRecords)
{
    // 11 bits of header and 45 of payload fill exactly 7 bytes, so there is no padding row.
    // `subspan` skips the four route rows.
    auto const record = received(RecordBits(13, 55).zeros(45));
    EXPECT_EQ(rows_text(std::span(record.fields).subspan(4)),
              "audit.wire_layout = the captured field order has not been verified with distinct values for every "
              "field (unverified wire layout) 11..11 header\npayload = 0 items (array) 11..56\n");
}

TEST(NativeDissection, LimitsTheNumberOfRows)
{
    auto const protocol = must(NativeProtocol::load(strings::replace_all(
        sc2::builtin_schema_text(), "(id 1513) (Struct): members unknown",
        "(id 1513) (Struct)\n- 0 m_bits: (Array, count 0..1000000 in 20 bits)\n  - element: (Bool)")));
    // The count takes 20 bits and each bool one, so less than 14 KB hold more values than there
    // may be rows.
    auto const record = received(RecordBits(0, 16).bits(20, 110'000).zeros(110'000), protocol);
    // The limit applies to the payload. The `rest` row, four route rows, up to two notes and the
    // padding may come on top, which makes eight at most.
    EXPECT_LT(record.fields.size(), most_rows + 10);
    auto const& rest = row_at(record, "payload.rest");
    EXPECT_EQ(rest.value, "too many fields to list");
    EXPECT_EQ(rest.end_bit, record.bit_length);
    EXPECT_EQ(stray_rows(record), "");
}

TEST(NativeDissection, DecodesALongRecordOnlyUpToTheRowLimit)
{
    // The record is cut off inside its second member, so decoding all of it would fail.
    auto bytes = sc2::testing::long_membership(2).written();
    bytes.resize(bytes.size() * 5 / 6);
    NativeCapture const capture{bytes, sc2::RoutingHeader::of({5, 1}), 8 * bytes.size()};

    // A full decode would fail, so this name has to come from the route alone.
    auto const named = inspect_native(capture, NativeProtocol::builtin(), Detail::Names).value();
    auto const record = inspect_native(capture, NativeProtocol::builtin()).value();
    EXPECT_EQ(named.message_name, record.message_name);
    auto const& rest = row_at(record, "payload.rest");
    EXPECT_EQ(&rest, &record.fields.back());
    EXPECT_EQ(rest.end_bit, capture.bit_length);
    // The first member was read to its end before the limit was reached, so its range is known.
    EXPECT_TRUE(row_at(record, "payload.changes[0]").exact_range);
    EXPECT_FALSE(row_at(record, "payload.changes").exact_range) << "its end was never read";
    EXPECT_EQ(stray_rows(record), "");
}

TEST(NativeDissection, ShowsAWebTokenAsRedactedAndItsRouteAsAmbiguous)
{
    auto const protocol = must(NativeProtocol::load(
        strings::replace_all(sc2::builtin_schema_text(), "(id 1513) (Struct): members unknown",
                             "(id 1513) (Struct)\n- 0 m_token: (Blob, 0..255 bytes in 8 bits)\n- 1 m_on: (Bool)")));
    auto const record = received(RecordBits(0, 16).text(8, "***").bits(1, 1), protocol);
    EXPECT_THAT(row_at(record, "audit.route_mapping").value, testing::HasSubstr("GenerateAppTokenResponse has"));
    EXPECT_EQ(row_at(record, "payload.m_token").value, "<redacted>");
    // Only the blob is hidden; the value after it still shows.
    EXPECT_EQ(row_at(record, "payload.m_on").value, "true");
}

TEST(NativeDissection, SurvivesNoiseOnEveryRoute)
{
    SeededRandom random;
    // 16 slots and 64 commands make 1,024 routes, so each comes up about ten times in each
    // direction.
    for (int round = 0; round < 20'000; ++round) {
        auto const slot = static_cast<std::uint8_t>(random.below(16));
        auto const command = static_cast<std::uint8_t>(random.below(64));
        auto noise = random.noise(120);
        // Most bytes are 0: a list's random length would nearly always exceed the record.
        for (auto& byte : noise)
            byte = random.below(4) == 0 ? byte : 0;
        auto const direction = round % 2 ? Direction::Incoming : Direction::Outgoing;
        auto const record =
            inspect_native({noise, {slot, command}, 8 * noise.size(), direction}, NativeProtocol::builtin());
        // Noise that doesn't decode gives no record, which is accepted. If there is one, its rows
        // must still be nested correctly.
        if (record) {
            ASSERT_EQ(stray_rows(*record), "") << to_hex(noise) << "\n" << rows_text(record->fields);
        }
    }
}

TEST(NativeValues, RenderAsJson)
{
    using namespace sc2;
    // Integers are accepted from -2^63 to 2^64 - 1. The cases take both ends and one step past
    // each. The step past the upper end sits in an array, so the error must also come up from a
    // nested value.
    constexpr Int128 two_to_63 = Int128{1} << 63;
    auto const reflected = [](auto value) { return Reflected{BsnValue{std::move(value)}}; };
    // 0.1f is widened to a double, which makes its rounding visible. NaN has no JSON form and
    // becomes null. The string "true" keeps its quotes, which tell it from a bool.
    std::pair<NativeRecord, char const*> const cases[] = {
        {Reflected{}, R"({"Reflected":"Void"})"},
        {reflected(2 * two_to_63 - 1), R"({"Reflected":{"Integer":18446744073709551615}})"},
        {reflected(-two_to_63), R"({"Reflected":{"Integer":-9223372036854775808}})"},
        {reflected(BsnArray{{2 * two_to_63}}), "number out of range"},
        {reflected(-two_to_63 - 1), "number out of range"},
        {reflected(0.1f), R"({"Reflected":{"Float32":0.10000000149011612}})"},
        {reflected(std::nan("")), R"({"Reflected":{"Float64":null}})"},
        {reflected(BsnBitArray{{5}, 3}), R"({"Reflected":{"BitArray":{"data":[5],"bit_count":3}}})"},
        {Reflected{bsn::make_choice(2, {BsnOptional{}})},
         R"({"Reflected":{"Choice":{"index":2,"value":{"Optional":null}}}})"},
        {reflected(BsnStruct{12, {{-1, {}, {std::string("true")}}}}),
         R"({"Reflected":{"Struct":{"type_id":12,"fields":[{"index":-1,"name":null,"value":{"String":"true"}}]}}})"},
        {PresenceFields{{{.handle = 1, .identifier = 2, .flags = {3}}}},
         R"({"PresenceFields":{"entries":[{"handle":1,"identifier":2,"flags":3,"fixed_size":null}]}})"},
        {ProfileReadResponse{7, {ProfileReadResult::Start{2, 3}}},
         R"({"ProfileRead":{"request_id":7,"result":{"Start":{"packet_count":2,"record_type":3}}}})"},
        {ProfileReadResponse{7, {ProfileReadResult::Cache{}}}, R"({"ProfileRead":{"request_id":7,"result":"Cache"}})"},
        {ProfileReadResponse{7, {ProfileReadResult::Block{}}},
         R"({"ProfileRead":{"request_id":7,"result":{"Block":[]}}})"},
    };
    for (auto const& [record, text] : cases) {
        auto const json = inspect::to_json(record);
        EXPECT_EQ(json ? json->dump() : json.error().detail(), text);
    }
}

TEST(NativeValues, HaveARowForEachNestedValue)
{
    using namespace sc2;
    auto const rows_of = [](NativeRecord const& record) {
        InspectedFields rows;
        // Decoded values carry no bit positions, so nested rows all get the given range, 11 to 20.
        push_decoded_payload(rows, record, 11, 20);
        return rows_text(rows);
    };
    // The choice, the optional and the number share the path payload.m_rate; depth and label tell
    // them apart. The field without a name is called field_1 after its index. In 0x656EFF53 the
    // byte FF is not valid UTF-8 and becomes a replacement character, and the leading zero bytes
    // of 0x5332 are dropped.
    BsnStruct const structure{12,
                              {{0, "m_rate", bsn::make_choice(2, bsn::make_optional({0.1f}))},
                               {1, {}, {BsnArray{{Int128{5}}, {BsnFourCc{0x656EFF53}}, {BsnFourCc{0x5332}}}}}}};
    EXPECT_EQ(rows_of(Reflected{{structure}}), R"( payload = type #12 (struct) 11~20
  payload.m_rate = variant 2 (choice) 11~20
   payload.m_rate = present (optional) 11~20
    payload.m_rate = 0.1 (float32) 11~20
  payload.field_1 = 3 items (array) 11~20
   payload.field_1[0] = 5 (integer) 11~20
   payload.field_1[1] = en�S (fourcc) 11~20
   payload.field_1[2] = S2 (fourcc) 11~20
)");
    EXPECT_EQ(rows_of(ToonList{}), "payload = ToonList (payload) 11..20\n payload.displays = 0 items (array) 11~20\n");
    // 2^64 is one more than JSON values may hold here, so only the row for the whole payload is
    // left.
    EXPECT_EQ(rows_of(ConnectionMessageFrame{.frame_type = Int128{1} << 64}),
              "payload = MessageFrame (decoded payload) 11..20\n");
}

} // namespace
} // namespace inspect

/*
 * Tests how outgoing requests are named, read and shown, down to their bit positions. Records come
 * from the encoders or are written bit by bit with `Bits`. They then take one of two ways: `sent`
 * runs the full inspection and gives a record with all its rows, while `reading_of` calls the
 * layout reader alone and gives the values or the error's text. Both read the routing header
 * first, since a payload starts right after it. Expected results are compared as text, so a
 * mismatch shows the rows themselves.
 */
#include "core/games/sc2/metadata/schema.h"
#include "core/games/sc2/native/records/testing/record_bits.h"
#include "core/games/sc2/native/requests.h"
#include "core/inspect/native_record.h"
#include "core/inspect/request_fields.h"
#include "core/inspect/testing/rows.h"
#include "system/strings.h"
#include "system/testing/results.h"

#include <gmock/gmock.h>

namespace inspect {
namespace {

using namespace sc2::native;
using sc2::NativeProtocol;
using Bits = sc2::testing::RecordBits;
using sc2::bsn::fourcc;

// The length is given in whole bytes, so unused bits of the last byte belong to the record and can
// show up as padding. `value()` throws if the record can't be inspected.
InspectedRecord sent(Bytes const& bytes, NativeProtocol const& protocol = NativeProtocol::builtin())
{
    sc2::bsn::BitReader reader(bytes);
    auto const header = must(read_routing_header(reader));
    return inspect_native({bytes, header, 8 * bytes.size(), Direction::Outgoing}, protocol).value();
}

std::string payload_rows(Bytes const& bytes)
{
    auto const record = sent(bytes);
    // Skips the four rows above "payload", so that the expected text starts there. A change in
    // their number would shift the result of each test that uses this.
    return rows_text(std::span(record.fields).subspan(4));
}

/// The rows below "payload" as "body=hi channel_index=3".
std::string values_of(InspectedFields const& rows)
{
    constexpr std::string_view prefix = "payload.";
    std::string text;
    for (auto const& row : rows) {
        // Leaves out the row "payload" itself and the padding after it. The others keep their
        // order, so expected strings depend on the order of the rows.
        if (row.path.starts_with(prefix))
            text += fmt::format("{}{}={}", text.empty() ? "" : " ", row.path.substr(prefix.size()), row.value);
    }
    return text;
}

/// The request's values, or the error's text. A layout that succeeds must read every bit.
std::string reading_of(Bits const& bits, NativeProtocol const& protocol = NativeProtocol::builtin())
{
    // The reader is limited to the bits written rather than to whole bytes, so that `remaining()`
    // doesn't count the filling of the last byte.
    auto reader = must(sc2::bsn::BitReader::create(bits.written(), bits.size(), 0));
    auto const route = *must(read_routing_header(reader)).route();
    InspectedFields rows;
    // The rows read before the error are dropped, as the tests compare only its text.
    if (auto const outcome = dissect_outgoing_request(protocol, route, reader, rows); !outcome)
        return outcome.error().detail();
    // A layout that stops too early would otherwise go unnoticed, because the values read up to
    // that point look right.
    EXPECT_EQ(reader.remaining(), 0u) << rows_text(rows);
    return values_of(rows);
}

TEST(SentRecords, ShowEachFieldOnItsBits)
{
    // The header takes 11 bits and the length 10, so the text follows at bit 21. Its two bytes lie
    // at 24..40, and the row includes the 3 bits of filler. After 3 bits of channel index, 5 of
    // the 48 bits are left as padding. The length is listed below the text, as this text is loose.
    EXPECT_EQ(payload_rows(hex("4b0502686903")), R"(payload = SendMessage (outgoing payload) 11..43
 payload.body = hi (string) 21..40
  payload.body.length = 2 (length) 11..21
 payload.channel_index = 3 (uint3) 40..43
padding = ignored (unused bits) 43..48 padding
)");
    // Writes one site: a name with a 6-bit length, a tag, a latency and a flag. Two of them show
    // both cases of alignment. The first length ends at 11 + 7 + 6 = 24, on a byte boundary, so
    // there is no alignment row. The second ends at bit 74, so 6 zero bits lead to bit 80. These
    // names are strict, which puts the length above the text.
    auto const site = [](Bits& to) { to.text(6, "a").bits(3, 5).bits(32, 40).bits(1, 1); };
    EXPECT_EQ(payload_rows(Bits(10, 35).bits(7, 2).times(2, site).written()),
              R"(payload = SiteLatencyInfo (outgoing payload) 11..124
 payload.sites.count = 2 (uint7) 11..18
   payload.sites[0].name.length = 1 (uint6) 18..24
  payload.sites[0].name = a (string) 24..32
  payload.sites[0].wire_tag = 5 (opaque uint3) 32..35
  payload.sites[0].latency_ms = 40 (uint32) 35..67
  payload.sites[0].preferred = 1 (bool) 67..68
   payload.sites[1].name.length = 1 (uint6) 68..74
   payload.sites[1].name.alignment = 6 zero bits (padding) 74..80 padding
  payload.sites[1].name = a (string) 80..88
  payload.sites[1].wire_tag = 5 (opaque uint3) 88..91
  payload.sites[1].latency_ms = 40 (uint32) 91..123
  payload.sites[1].preferred = 1 (bool) 123..124
padding = ignored (unused bits) 124..128 padding
)");
}

TEST(SentRecords, WithoutADecoderAreNamedAndShownRaw)
{
    // The message from the test above, cut after the first byte of its text. The length still says
    // 2, so the layout fails and its rows give way to one raw row for the 32 - 11 = 21 bits after
    // the header. The `~` marks a range that isn't exact.
    EXPECT_EQ(payload_rows(hex("4b050268")), "payload = 21 bits (raw outgoing payload) 11~32\n");
    // Each way to a name without a decoder: services without a name of their own, a named service
    // with a command that has no layout, and two requests from the schema table that keep their
    // names although their fields can't be read.
    std::pair<Bits, char const*> const cases[] = {
        {Bits(6, 3), "Battlenet::Client::Native::Command3Request"},
        {Bits(12, 1), "Battlenet::Client::Native::Command1Request"},
        {Bits(5, 1), "Battlenet::Client::Chat::Command1Request"},
        {Bits(8, 0), "Battlenet::Client::Achievement::ListenRequest"},
        {Bits(0, 16), "Battlenet::Client::Authentication::GenerateWebTokenRequest"},
    };
    for (auto const& [bits, name] : cases) {
        auto const record = sent(bits.written());
        EXPECT_EQ(record.message_name, name);
        EXPECT_EQ(record.fields.back().type_label, "raw outgoing payload");
    }
}

TEST(SentRecords, ShowTheValuesGivenToTheEncoders)
{
    auto const& protocol = NativeProtocol::builtin();
    // Used by several requests, which show it differently: a whisper's target gives the program as
    // "Game", the club request as 1197567333, which is 0x47616D65, the same four characters read
    // as a number.
    sc2::ToonHandle const toon{.region = 2, .program_id = fourcc("Game"), .realm = 1, .id = 4411};
    std::uint32_t const club_ids[] = {5};
    // Generic because each kind of target has a type of its own.
    auto const whisper = [](auto target) { return encode_chat_whisper({target}, "hi"); };

    // `summary` must match exactly. `values` needs to occur somewhere in the record's values, but
    // as one unbroken run, so it also fixes the order of the fields it lists. An empty one matches
    // anything and leaves only the name and the ranges to be checked.
    struct Case {
        CoreResult<Bytes> record;
        char const* summary;
        char const* values;
    };
    // Requests read by a layout have plain field names, those read by the schema have names that
    // start with `m_`. An encoded length is two less than the number of bytes: 2 for "Mira" and 0
    // for "ab".
    Case const cases[] = {
        {encode_chat_join_private("ab", 7), "JoinRequest", "kind=private name=ab name.length=2 token=7"},
        {encode_chat_join_localized(1028, 7, "enUS"), "JoinRequest",
         "kind=public locale=enUS channel_name_id=1028 token=7"},
        {encode_chat_join_club(5, 7), "JoinRequest", "kind=club namespace=0 club_id=5 token=7"},
        {encode_chat_leave(3), "LeaveRequest", "channel_index=3"},
        {encode_chat_invite_answer(1, InviteAnswer::Accept), "InviteAcceptRequest", "channel_index=1"},
        {encode_chat_invite_answer(1, InviteAnswer::Decline), "InviteDeclineRequest", "channel_index=1"},
        {whisper(WhisperTarget::MemberId{7}), "SendWhisper", "target.kind=0 target.presence_id=7 body=hi"},
        {whisper(WhisperTarget::AccountId{7}), "SendWhisper", "target.kind=3 target.account_id=7 body=hi"},
        {whisper(WhisperTarget::Toon{toon}), "SendWhisper",
         "target.program_id=Game target.region=2 target.realm=1 target.id=4411 body=hi"},
        {whisper(WhisperTarget::ToonName{{2, toon.program_id, 1, "ab"}}), "SendWhisper",
         "target.region=2 target.program_id=Game target.realm=1 target.name.encoded_length=0 target.name=ab body=hi"},
        {encode_toon_select(protocol, "Mira", 1), "SelectRequest", "name.encoded_length=2 name=Mira checksum="},
        {encode_toon_clubs_request(7, toon), "GetToonClubsRequest",
         "token=7 toon.program_id=1197567333 toon.region=2 toon.realm=1 toon.id=4411"},
        {encode_club_invitation_action(9, 5, InviteAnswer::Decline), "InvitationActionRequest",
         "action=2 program_id=9 region=0 realm=0 toon_id=0 club_id=5 reserved=4 trailing=0"},
        {encode_profile_read(7, {3, 4411}, hex("14")), "ReadRequest",
         "request_id=7 address.label=3 address.id=4411 specification.generated_reserved=0 specification.selection=0 "
         "specification.reader.present=0 specification.path.length=1 specification.path=14"},
        {encode_cache_stream_request(protocol, 1, "BNET", "ERRS", "enUS"), "GetStreamItemsRequest",
         "maximum_items=1 stream_kind=1 channel=BNET item_name=ERRS locale=enUS reference_time=4294967295 direction=0"},
        {encode_s2master_probe(1, 0, 2), "Command40Request", "advert=2"},
        {encode_statistics_subscribe(protocol, true), "StatisticsSubscribe", "on=1"},
        {encode_channel_list_request(protocol), "ChannelListRequest", ""},
        {encode_conference_descriptions_request(protocol), "EnumConferenceDescriptions", ""},
        {encode_conference_member_counts_request(protocol), "EnumConferenceMemberCounts", ""},
        {encode_ping(protocol, 5), "Ping", "m_timeData.value=5"},
        {encode_toons_of_friends_request(protocol, 7), "ToonsOfFriendsRequest", "m_accountId=7"},
        {encode_temporary_presence(protocol, {&toon, 1}), "TemporaryPresenceRequest", "m_toonList[0].m_id=4411"},
        {encode_status_change(protocol, 1, 7), "StatusChangeRequest", "m_channelIndex=1 m_memberHandle=7"},
        {encode_club_search(protocol, 7, "ab"), "SearchClubsRequest", "m_name=ab"},
        {encode_club_info_request(protocol, 7, club_ids), "GetClubInfoRequest", "m_clubs[0]=5"},
        {encode_resolve_toon_name(protocol, {1, 2, 1, "ab"}), "ResolveToonNameToHandleRequest", "m_name.m_name=ab"},
        {encode_message_frame(protocol, 3, 9, hex("0102")), "MessageFrame", "m_payload=2 bytes m_frameType=129"},
    };
    for (auto const& c : cases) {
        auto const record = sent(must(c.record));
        // Prints all rows with a failed check, since the table doesn't tell which case it was.
        SCOPED_TRACE(rows_text(record.fields));
        EXPECT_EQ(record.summary, c.summary);
        EXPECT_THAT(values_of(record.fields), testing::HasSubstr(c.values));
        // A request that fell back to the raw row has an inexact payload, so this proves that it
        // was decoded.
        EXPECT_TRUE(row_at(record, "payload").exact_range);
        // Less than a byte may be left over, so decoding reached the end of the record. The
        // subtraction is unsigned: a length beyond the payload would wrap to a huge number and
        // fail too.
        EXPECT_LT(8 * record.payload.size() - record.bit_length, 8u);
        EXPECT_EQ(stray_rows(record), "");
    }
}

TEST(SentRecords, MarkAssumedConstantsAsUnverified)
{
    auto const& builtin = NativeProtocol::builtin();
    // The same schema with the marks for assumed constants removed. If the note "unverified"
    // disappears with them, it comes from the schema and not from the layouts.
    auto const known = must(NativeProtocol::load(strings::replace_all(sc2::builtin_schema_text(), "[assumed]", "")));
    // The flag says whether the request contains an assumed constant. Leaving a channel has none,
    // which shows that the note isn't added to everything.
    std::pair<CoreResult<Bytes>, bool> const cases[] = {
        {encode_toon_select(builtin, "Mira", 1), true},
        {encode_cache_stream_request(builtin, 1, "BNET", "ERRS", "enUS"), true},
        {encode_profile_read(7, {3, 4411}, hex("14")), true},
        {encode_chat_leave(3), false},
    };
    for (auto const& [record, is_assumed] : cases) {
        SCOPED_TRACE(sent(must(record)).summary);
        // Both checks read the same bytes, so the protocol used for reading is the only difference
        // between them.
        EXPECT_EQ(rows_text(sent(must(record)).fields).find("unverified") != std::string::npos, is_assumed);
        EXPECT_EQ(rows_text(sent(must(record), known).fields).find("unverified"), std::string::npos);
    }
}

TEST(RequestLayouts, ReadEveryVariantAndRejectValuesOutOfBounds)
{
    // These helpers write the routing header and the fields up to the one under test, so that a
    // case lists only what matters to it. `Bits` starts with the service and the command, and
    // `bits` takes the width before the value.
    auto const presence = [](unsigned kind) { return Bits(4, 0).bits(5, kind); };
    auto const tags = [](unsigned count) { return Bits(10, 28).bits(20, 0x7BE40).bits(5, count); };
    auto const setting = [] { return Bits(14, 5).bits(7, 1).bits(29, 6); };
    // The 161 zero bits stand for the fields before the selection. The last bit says that no
    // reader follows.
    auto const profile = [](unsigned selection) { return Bits(14, 0).zeros(161).bits(3, selection).zeros(1); };

    // A case expects either values or an error. Requests that are to be read need all their bits,
    // such as 16 tags of 32 bits each, while a rejected one can end at the fault: `tags(17)`
    // contains no tag at all. Limits are tested from the first value beyond them, as with 17 tags,
    // 65 sites or a name of 33 bytes. Settings types are shown one higher than sent, so 2 reads as
    // 3, and 3 is rejected as type 4. After an empty setting string at bit 57, the 7 filler bits
    // up to bit 64 must be zero.
    std::pair<Bits, char const*> const cases[] = {
        {Bits(13, 11).bits(32, fourcc("Game")).bits(1, 1), "tag=Game type=1"},
        {Bits(5, 0).bits(2, 1), "unknown outgoing chat join kind"},
        {Bits(5, 19).bits(3, 4), "unknown outgoing whisper target"},
        {Bits(2, 0), "outgoing route has no structured decoder"},
        {presence(0).bits(32, 1).bits(9, 2).bits(32, 3), "value.kind=0 handle=1 generated_checksum=2 presence_id=3"},
        {presence(13).text(7, "a\xFF").zeros(73), "value.data=a\uFFFD value.data.length=2 handle=0"},
        {presence(17).zeros(72).bits(5, 1).bytes(as_bytes("abc")).zeros(73),
         "value.name.encoded_length=1 value.name=abc"},
        {presence(24).zeros(128).bits(8, 9).zeros(73), "value.toon_handle_tail=9 handle=0"},
        {presence(21), "presence update value kind 21 has no verified decoder"},
        {tags(16).zeros(15 * 32).bits(32, fourcc("Last")).zeros(65), "tags[15]=Last filter.generated_suffix=0"},
        {tags(17), "MMQ get-list tag count 17 exceeds the protocol maximum"},
        {tags(0).bits(1, 1), "MMQ get-list filter has unknown generated suffix"},
        {Bits(10, 28).bits(20, 0xAB), "MMQ get-list filter has unknown generated prefix 0xab"},
        {Bits(10, 35).bits(7, 65), "site latency count 65 exceeds the protocol maximum"},
        {Bits(10, 35).bits(7, 1).bits(6, 33), "site name length 33 exceeds the protocol maximum"},
        {Bits(10, 35).bits(7, 1).text(6, "\xFF"), "site name is not valid UTF-8"},
        {setting().text(10, "on").bits(32, 4).bits(2, 2),
         "[0].value=on settings.string_settings[0].index=4 settings_type=3"},
        {setting().bits(10, 0).bits(7, 1), "profile setting string has non-zero alignment padding"},
        {Bits(14, 5).bits(7, 0).bits(2, 3), "profile settings type 4 is outside the protocol range"},
        {profile(3).bits(8, 1).text(8, "ab"), "generated_path[0].length=2 specification.generated_path[0]=6162"},
        {profile(3).bits(8, 33), "profile generated path contains 33 segments"},
        {profile(2), "unsupported profile read selection 2"},
        {profile(1), "expected one native type named \"Battlenet::Profile::ReadSelection::Slice\""},
    };
    for (auto const& [bits, reading] : cases)
        EXPECT_THAT(reading_of(bits), testing::HasSubstr(reading));

    // The built-in schema lacks the slice type, as the last case above shows. Adding it and a
    // reader type opens the branch that reads both.
    auto const fuller = must(NativeProtocol::load(std::string(sc2::builtin_schema_text()) +
                                                  "\nBattlenet::Profile::ReadSelection::Slice = Battlenet::u8"
                                                  "\nBattlenet::Profile::ReaderList = Battlenet::u16"));
    // Selection 1 is a slice, and the next bit says that a reader is present. The widths of the
    // two values follow from the types added above: 8 bits for the slice, 16 for the reader.
    EXPECT_THAT(reading_of(Bits(14, 0).zeros(161).bits(3, 1).bits(1, 1).bits(8, 4).bits(16, 5), fuller),
                testing::EndsWith("specification.selection.slice=4 specification.reader=5"));
}

} // namespace
} // namespace inspect

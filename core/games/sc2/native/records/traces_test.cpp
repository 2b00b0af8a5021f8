/*
 * Compares complete trace listings for sample records, so a changed path, depth, bit range, label
 * or value fails, and so does a changed order. Each test passes specimen names to `traces_of`,
 * which decodes the bits and prints the collected fields as lines of text. Bit ranges exclude
 * their end, and every record body here starts at bit 11.
 */
#include "core/games/sc2/native/records/testing/specimens.h"
#include "system/testing/results.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

namespace sc2::testing {
namespace {

/// One line for each field, with its depth, path, bits, type and value.
std::string traces_of(std::string_view specimen)
{
    // The raw strings below have a line break right after their opening bracket, so the text must
    // start with one too.
    std::string text = "\n";
    for (auto const& field : must(decode_both_ways(specimen_named(specimen).bits.written()).traced).fields)
        text += fmt::format("{} {} {}..{} <{}> {}\n", field.depth, field.path, field.start_bit, field.end_bit,
                            field.type_label, field.value);
    return text;
}

TEST(RecordTraces, ShowOptionalPartsWithTheirFlags)
{
    // Bit 11 is 0 although `success` is true, because an inverted boolean is flipped on its way in
    // and out. The absent `channel_name` leaves only its flag, while the other absent optionals
    // also have an entry of their own, over the same single bit.
    EXPECT_EQ(traces_of("nameless join"), R"(
0 value 11..119 <Chat.JoinNotify2> success
1 value.success 11..12 <bool (inverted)> true
1 value.member_handle 12..44 <uint32> 17
1 value.channel_index 44..47 <uint3> 2
1 value.conference_id 47..79 <uint32> 0
1 value.owner_id 79..111 <uint32> 0
1 value.channel_type 111..115 <uint4> 1
2 value.channel_name.present 115..116 <optional flag> 0
1 value.channel_config 116..117 <optional> none
2 value.channel_config.present 116..117 <optional flag> 0
1 value.reserved 117..118 <optional> none
2 value.reserved.present 117..118 <optional flag> 0
1 value.token 118..119 <optional> none
2 value.token.present 118..119 <optional flag> 0
)");
    // Here `channel_type` is optional, unlike in the successful reply: its range 28..33 is one
    // flag bit and four bits of value, each with an entry below it.
    EXPECT_EQ(traces_of("refused join"), R"(
0 value 11..34 <Chat.JoinNotify2> failure
1 value.success 11..12 <bool (inverted)> false
1 value.reason 12..28 <uint16> 10000
1 value.channel_type 28..33 <optional> present
2 value.channel_type.present 28..29 <optional flag> 1
2 value.channel_type.value 29..33 <bits> 5
1 value.token 33..34 <optional> none
2 value.token.present 33..34 <optional flag> 0
)");
}

TEST(RecordTraces, ShowListsWithTheirCountsAndElements)
{
    // The count takes the 6 bits 11..17. The range of the array runs from there to the end of its
    // last element, at 392. The handle's 40 bytes are the 320 bits 40..360.
    EXPECT_EQ(traces_of("cache page"), R"(
0 value 11..456 <CacheStreamItems> 4 fields
1 value.items 11..392 <array> 1 items
2 value.items.count 11..17 <array length> 1
2 value.items[0] 17..392 <CacheStreamItem> 3 fields
3 value.items[0].wire_layout_selector 17..40 <obfuscation selector> 0
3 value.items[0].content_handle 40..360 <bytes> 40 bytes
3 value.items[0].publication_time 360..392 <int32> 1700000000
1 value.token 392..424 <uint32> 8
1 value.total_items 424..440 <uint16> 9
1 value.offset 440..456 <uint16> 4
)");
    // Bits 95..106 have no entry, so ranges may have gaps between neighbours. Flag and id of
    // `optional_target` share one entry, without parts below it.
    EXPECT_EQ(traces_of("presence with a target"), R"(
0 value 11..177 <PresenceUpdate> 10 fields
1 value.wire_layout_selector 11..30 <obfuscation selector> 3
1 value.online 30..31 <bool (inverted)> false
1 value.local_presence_id 31..63 <uint32> 900
1 value.master_presence_id 63..95 <uint32> 0
1 value.field_data 106..112 <bytes> 0 bytes
1 value.reserved 112..123 <reserved bits> 0
1 value.cleared_handles 123..127 <array> 0 items
2 value.cleared_handles.count 123..127 <array length> 0
1 value.handles 127..131 <array> 0 items
2 value.handles.count 127..131 <array length> 0
1 value.variable_sizes 131..135 <array> 0 items
2 value.variable_sizes.count 131..135 <array length> 0
1 value.optional_target 135..169 <optional> flag 1, id 12
1 value.trailing_selector 169..177 <obfuscation selector> 4
)");
    // An empty list still has two entries with the same range, one for the array and one for its
    // count. The season is a single entry for all its 216 bits, without its members.
    EXPECT_EQ(traces_of("empty season"), R"(
0 value 11..254 <CurrentSeason> 5 fields
1 value.failure 11..12 <bool> 0
1 value.authority 12..13 <bool> 0
1 value.ranked 13..20 <array> 0 items
2 value.ranked.count 13..20 <array length> 0
1 value.leagues 20..29 <array> 0 items
2 value.leagues.count 20..29 <array length> 0
1 value.season 29..245 <SeasonInfo> wire record
1 value.configurations 245..254 <array> 0 items
2 value.configurations.count 245..254 <array length> 0
)");
}

TEST(RecordTraces, NestSchemaValuesBelowTheirField)
{
    // `profile` is at depth 3 and its members at depth 4, so the depths of a nested schema value
    // continue from its place in the record. The range of `name` includes its length: 7 bits up to
    // the byte boundary at 24, then 4 bytes up to 56.
    EXPECT_EQ(traces_of("toon list"), R"(
0 value 11..251 <ToonList> 1 field
1 value.displays 11..251 <array> 1 items
2 value.displays.count 11..17 <array length> 1
2 value.displays[0] 17..251 <Toon.Display> 5 fields
3 value.displays[0].name 17..56 <string> Mira
3 value.displays[0].last_online 56..88 <int32> 0
3 value.displays[0].wire_layout_selector 88..91 <obfuscation selector> 0
3 value.displays[0].flags 91..123 <uint32> 0
3 value.displays[0].profile 123..219 <struct> type #859
4 value.displays[0].profile.m_label 123..155 <integer> 0
4 value.displays[0].profile.m_id 155..219 <integer> 0
3 value.displays[0].realm 219..251 <integer> 4
)");
}

TEST(RecordTraces, ShowFriendUpdatesAtTheSameDepthAsTheirList)
{
    // `updates[0]` has depth 1 like `updates`, although the count has depth 2. The flag of
    // `custom_message` is bit 55, which only the range of the optional covers. In `text`, "brb"
    // fills the last 24 bits, from the byte boundary at 104; the 16 bits before it hold the count
    // and padding.
    EXPECT_EQ(traces_of("friend's presence"), R"(
0 value 11..160 <FriendsPage> 2 fields
1 value.complete 11..12 <optional bool> none
1 value.updates 12..160 <array> 1 items
2 value.updates.count 12..19 <array length> 1
1 value.updates[0] 19..160 <FriendUpdate> Modify
2 value.updates[0].operation 19..21 <choice selector> Modify
2 value.updates[0].entry 21..160 <FriendEntry> variant 2
3 value.updates[0].entry.kind 21..23 <choice selector> 2
3 value.updates[0].entry.identity.account_id 23..55 <uint32> 9001
3 value.updates[0].entry.custom_message 55..128 <optional> present
4 value.updates[0].entry.custom_message.timestamp 56..88 <int32> -5
4 value.updates[0].entry.custom_message.text 88..128 <string> brb
3 value.updates[0].entry.last_online 128..160 <int32> 6
)");
}

TEST(RecordTraces, ListFriendToonsAndClubsInMemberOrderInsteadOfWireOrder)
{
    // `account_id` is listed first but comes last in the entry, at 232..264. A sort by start bit
    // would move it behind `toon_name`, which starts at 18. `program_id` appears twice with the
    // same bits, since two members show one value from the wire.
    EXPECT_EQ(traces_of("friend's toons"), R"(
0 value 11..265 <FriendToons> 1 entries
1 value.entries 11..264 <array> 1 items
2 value.entries[0] 18..264 <object> 4 fields
3 value.entries[0].account_id 232..264 <uint32> 9001
3 value.entries[0].program_id 26..58 <fourcc> 21298
3 value.entries[0].profile 136..232 <object> 2 fields
4 value.entries[0].profile.label 136..168 <uint32> 51966
4 value.entries[0].profile.id 168..232 <uint64> 77
3 value.entries[0].toon_name 18..136 <object> 4 fields
4 value.entries[0].toon_name.region 18..26 <uint8> 2
4 value.entries[0].toon_name.program_id 26..58 <fourcc> 21298
4 value.entries[0].toon_name.realm 58..90 <uint32> 1
4 value.entries[0].toon_name.name 90..136 <string> Mira
1 value.complete 264..265 <bool> true
)");
    // `category` starts at 116 but follows `kind` at 294, so this list isn't sorted by position
    // either. The range of `name` is just the 24 bits of "Den", without a length. The array ends
    // 51 bits after its only element.
    EXPECT_EQ(traces_of("clubs that the schema can't read"), R"(
0 value 11..576 <array> 1 item
1 value[0] 52..525 <object> 5 fields
2 value[0].club_id 84..116 <uint32> 102
2 value[0].name 136..160 <string> Den
2 value[0].kind 294..302 <uint8> 2
2 value[0].category 116..124 <uint8> 7
2 value[0].private 288..289 <bool> true
)");
}

} // namespace
} // namespace sc2::testing

/*
 * Pins the exact debug text of records in both forms. The first test compares a table of records
 * with their one-line text, and the second checks line breaks, indentation and trailing commas.
 * Records come either from literals in the table or, by name, from the shared specimens.
 */
#include "core/games/sc2/native/records/debug_text.h"

#include "core/games/sc2/native/records/testing/specimens.h"

#include <gtest/gtest.h>

namespace sc2::testing {
namespace {

// Returns the decoded record that belongs to a specimen; its encoded bits play no part in these
// tests.
NativeRecord sample(std::string_view name)
{
    return specimen_named(name).record;
}

TEST(DebugText, CompactFormPutsARecordOnOneLine)
{
    std::pair<NativeRecord, char const*> const cases[] = {
        {ChatMessage{2, 17, "hi"}, R"(ChatMessage(ChatMessage { channel_index: 2, member_handle: 17, body: "hi" }))"},
        {ChatMessage{.body = "\"\\\t\r\n'é e\u0301\u200b\x7f"},
         "ChatMessage(ChatMessage { channel_index: 0, member_handle: 0, body: "
         R"("\"\\\t\r\n'é e\u{301}\u{200b}\u{7f}" }))"},
        {ChatJoin{.reason = 3},
         "ChatJoin(ChatJoin { success: false, channel_index: None, member_handle: None, channel_type: None, "
         "channel_name_id: None, channel_shard_index: None, reason: Some(3), token: None })"},
        {sample("echo"), "ChatWhisperEcho(ChatWhisper { peer: ToonFullName { region: 2, program_id: 21298, realm: 1, "
                         "name: \"Mira\" }, body: \"\" })"},
        {ChatMembership{.changes = {{.party_status = PartyMemberStatus::Invited}}},
         "ChatMembership(ChatMembership { channel_index: 0, end_of_initial: false, changes: [MembershipChange { kind: "
         "Join, member_handle: 0, presence_id: None, display_name: None, toon_name: None, party_status: Some(Invited), "
         "reason: None }] })"},
        {sample("frame"),
         "MessageFrame(ConnectionMessageFrame { frame_type: 66, header_count: 1, payload_bytes: 1, .. })"},
        {sample("cache page"), "CacheStreamItems(CacheStreamItems { items: [CacheStreamItem { publication_time: "
                               "1700000000, content_handle: \"<redacted>\" }], offset: 4, total_items: 9, token: 8 })"},
        {ClubSearch{{101, 102}}, "ClubSearch([101, 102])"},
        {ClubInfo{}, "ClubInfo([])"},
        {ClubSummaries{{{.is_private = true}}}, "ClubSummaries([ClubSummary { club_id: 0, name: None, kind: 0, "
                                                "category: 0, private: true, member_count: None, online: None }])"},
        {PresenceFields{{{.flags = {5}}}}, "PresenceFields(PresenceFields { entries: [PresenceField { handle: 0, "
                                           "identifier: 0, flags: PresenceFieldFlags(5), fixed_size: None }] })"},
        {ProfileReadResponse{8, {ProfileReadResult::Start{4, -(Int128{1} << 64)}}},
         "ProfileRead(ProfileReadResponse { request_id: 8, result: Start { packet_count: 4, record_type: "
         "-18446744073709551616 } })"},
        {sample("profile block"), "ProfileRead(ProfileReadResponse { request_id: 8, result: Block([1, 255]) })"},
        {sample("profile cached"), "ProfileRead(ProfileReadResponse { request_id: 8, result: Cache })"},
        {sample("blocked toons"),
         R"(StartupSummary(StartupSummary { kind: "toon-blocks", item_count: 1, complete: Some(true) }))"},
        {Reflected{{BsnStruct{12, {{-1, "m_a", bsn::make_choice(2, bsn::make_optional({1.5f}))}}}}},
         "Reflected(Struct(BsnStruct { type_id: 12, fields: [BsnField { index: -1, name: Some(\"m_a\"), value: Choice "
         "{ index: 2, value: Optional(Some(Float32(1.5))) } }] }))"},
        {Reflected{{BsnArray{{}, {true}, {BsnFourCc{0x41424344}}, {BsnOptional{}}, {BsnBitArray{{3}, 2}}}}},
         "Reflected(Array([Void, Bool(true), FourCc(1094861636), Optional(None), BitArray(BsnBitArray { data: [3], "
         "bit_count: 2 })]))"},
    };
    // Compact is the default form, so no form is passed.
    for (auto const& [record, text] : cases)
        EXPECT_EQ(debug_fmt(record), text);
}

TEST(DebugText, MultiLineFormPutsEachMemberOnItsOwnLine)
{
    // Indentation grows by four spaces per open bracket: the handles are inside the tuple, the
    // record and the list, so they start at column 12. Empty lists stay on one line.
    EXPECT_EQ(debug_fmt(NativeRecord(PresenceUpdate{.handles = {6, 7}}), DebugForm::MultiLine), R"(PresenceUpdate(
    PresenceUpdate {
        local_presence_id: 0,
        master_presence_id: 0,
        field_data: [],
        cleared_handles: [],
        handles: [
            6,
            7,
        ],
        variable_sizes: [],
        online: false,
    },
))");
    // The marker `..` takes a line like a member, but no comma follows it. The counts replace the
    // header list and the payload here too.
    EXPECT_EQ(debug_fmt(sample("frame"), DebugForm::MultiLine), R"(MessageFrame(
    ConnectionMessageFrame {
        frame_type: 66,
        header_count: 1,
        payload_bytes: 1,
        ..
    },
))");
}

} // namespace
} // namespace sc2::testing

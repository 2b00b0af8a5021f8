/*
 * Checks the encoder against the specimens of the decoder: each record is encoded, compared with
 * known bits where they apply, and decoded again. Two further tests fix the bytes of a command
 * response and the exact error text for records that can't be written.
 */
#include "realm/records/encode.h"

#include "core/games/sc2/native/records/debug_text.h"
#include "core/games/sc2/native/records/testing/specimens.h"
#include "system/testing/results.h"

#include <gtest/gtest.h>

namespace sc2::testing {
namespace {

using realm::encode_record;

TEST(RealmRecords, EncodeToExpectedBitsAndDecodeBack)
{
    for (auto const& specimen : specimens()) {
        SCOPED_TRACE(specimen.name);
        auto const bytes = must(encode_record(specimen.record));
        // Other specimens hold content that the encoder doesn't reproduce bit for bit, so only
        // their decoded form is compared.
        if (specimen.content == Specimen::Content::Plain) {
            EXPECT_EQ(to_hex(bytes), to_hex(specimen.bits.written()));
        }

        // The encoder sends an absent count as 0, and the decoder can't tell that from a real 0.
        // The expected record gets the same zeros.
        auto expected = specimen.record;
        if (auto* summaries = std::get_if<ClubSummaries>(&expected)) {
            for (auto& club : summaries->clubs) {
                club.member_count = club.member_count.value_or(0);
                club.online = club.online.value_or(0);
            }
        }
        auto const both = decode_both_ways(bytes);
        EXPECT_EQ(debug_fmt(must(both.live)), debug_fmt(expected));
        // The decoder must stop in the last byte: an end at bit 13 needs exactly 2 bytes. This
        // catches surplus bytes at the end.
        EXPECT_EQ(bsn::bytes_for_bits(both.live_end), bytes.size());
        EXPECT_TRUE(both.agree());
    }
}

TEST(RealmRecords, CommandResponseHasNoServiceInItsHeader)
{
    // 0x12D needs nine bits. Its low byte is the second byte, and its top bit is the high bit of
    // 0x85, above the command 5.
    EXPECT_EQ(must(encode_record(CommandResponse{5, 0x12D})), hex("85 2d"));
}

TEST(RealmRecords, RefusesValuesThatTheWireCannotHold)
{
    MembershipChange const two_statuses{.kind = MembershipChangeKind::Status,
                                        .toon_name = ToonFullName{.name = "Mira"},
                                        .party_status = PartyMemberStatus::Online};
    // The numeric cases go just past a limit: 4 bits hold at most 15, and 6 bits at most 63.
    std::pair<NativeRecord, char const*> const cases[] = {
        {ChatMessage{.body = repeated("a", 256)}, "generated native string has too many characters"},
        {ChatWhisper{{.name = "a"}}, "generated native string is too short"},
        {ChatInvite{.channel_type = 16}, "value 16 does not fit in 4 bits"},
        {ChannelList{std::vector<ChannelDescriptor>(64)}, "value 64 does not fit in 6 bits"},
        {ToonList{std::vector<ToonDisplay>(51)}, "native ToonList contains too many displays"},
        {ChatMembership{}, "list has too few elements"},
        {ChatMembership{.changes = {two_statuses}}, "chat status change has more than one status"},
        {ClubInfo{{ClubSummary{}}}, "club has no name"},
        {Reflected{}, "no route carries this Reflected record"},
    };
    for (auto const& [record, refusal] : cases) {
        auto const bytes = encode_record(record);
        // An unexpected success becomes an empty string, which matches no refusal and so fails the
        // test without reading a missing error.
        EXPECT_EQ(bytes ? "" : bytes.error().detail(), refusal);
    }
}

} // namespace
} // namespace sc2::testing

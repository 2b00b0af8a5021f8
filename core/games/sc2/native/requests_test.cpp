/*
 * Checks the request encoders against fixed bytes, against values they must refuse, and by
 * decoding their output again. The first two tests are tables in which a row pairs an encoder call
 * with the expected text, so a success and a refusal are compared in the same way. The last test
 * reads the routing header first and then the body, because the header selects the body's layout.
 */
#include "core/games/sc2/native/requests.h"

#include "core/games/sc2/native/dispatch.h"
#include "core/games/sc2/native/records/testing/record_bits.h"
#include "system/testing/results.h"

#include <gtest/gtest.h>

namespace sc2::native {
namespace {

using testing::repeated;

constexpr std::uint32_t s2 = 0x5332;
constexpr ToonHandle toon{2, s2, 1, 4411};
constexpr std::uint32_t club_ids[] = {5};

// Builds a whisper target that is addressed by toon name. The kind of target shows in the record's
// second byte, above the three slot bits: 0d gives 1 here, while the member, account and toon rows
// give 0, 3 and 5.
WhisperTarget named(std::string name)
{
    return {WhisperTarget::ToonName{{1, s2, 1, std::move(name)}}};
}

// The expected bytes weren't produced by these encoders.
TEST(NativeRequests, EncodeToTheExpectedBytes)
{
    auto const& protocol = NativeProtocol::builtin();
    auto const lobby_frames = must(encode_lobby_frames(protocol, 9));
    // Bits fill each byte from its low end, and a value that crosses into the next byte puts its
    // high bits first. In `421d`, the low six bits of 42 are command 2, the next bit says that a
    // slot follows, and the top bit 0 joins the low bits 101 of 1d to form slot 5. The three bits
    // after that are channel 3. In `f305` the top bit is 1, so the slot is 8 + 5 = 13.
    std::pair<CoreResult<Bytes>, char const*> const cases[] = {
        {encode_chat_leave(3), "421d"},
        {encode_chat_message(0, "hi"), "4b0502686900"},
        {encode_chat_invite_answer(1, InviteAnswer::Accept), "450d"},
        {encode_chat_invite_answer(1, InviteAnswer::Decline), "460d"},
        {encode_empty_chat_request(21), "5505"},
        {encode_chat_join_localized(1028, 7, "enUS"), "40752b72aa13200400000007"},
        {encode_chat_join_club(5, 7), "401d00000000000500000007"},
        {encode_chat_join_private("ab", 7), "400502616200000007"},
        {encode_chat_whisper({WhisperTarget::MemberId{7}}, "hi"), "530500000007026869"},
        {encode_chat_whisper({WhisperTarget::AccountId{7}}, "hi"), "531d00000007026869"},
        {encode_chat_whisper({WhisperTarget::Toon{toon}}, "hi"), "532d00014c320200000001000000000000443b026869"},
        {encode_chat_whisper(named("ab"), "hi"), "530d0100014c320000000100616200026869"},
        {encode_s2master_probe(1, 0xFFFF'FFFF, 2), "e80200000079ffffff0700000002"},
        {encode_toon_select(protocol, "Mira", 1), "c507024d697261580100000001"},
        {encode_cache_stream_request(protocol, 1, "BNET", "ERRS", "enUS"),
         "c90300000001020000432722aa44a9292965b72aa9ffffffff01"},
        {encode_toon_clubs_request(7, toon), "ee0500000007000a660202000000010000000000022703"},
        {encode_club_invitation_action(9, 5, InviteAnswer::Decline),
         "f615000000090000000000000000000000000000000005040000"},
        {encode_profile_read(7, {3, 4411}, hex("14")), "c00600000000000000070000000300000000000227030114"},
        {encode_ping(protocol, 5), "4a890000000000000005"},
        {encode_channel_list_request(protocol), "5505"},
        {encode_conference_descriptions_request(protocol), "5705"},
        {encode_conference_member_counts_request(protocol), "5905"},
        {encode_toons_of_friends_request(protocol, 7), "460300000007"},
        {encode_statistics_subscribe(protocol, true), "420c"},
        {encode_temporary_presence(protocol, {&toon, 1}), "44040000a6320200000001000000000000223b"},
        {encode_status_change(protocol, 1, 7), "490d000000073b"},
        {encode_club_search(protocol, 7, "ab"), "f30500000007026162010000000000"},
        {encode_club_info_request(protocol, 7, club_ids), "f705000000070100000005"},
        {encode_resolve_toon_name(protocol, {1, s2, 1, "ab"}), "c30601000a660200000001006162"},
        {lobby_frames[0], "4d0102000000000081044151c9b90300000000030300000009000000000400000001090001"},
        {lobby_frames[1], "4d010501030080057e4002020a030181044151c9b90300000000020300000008000000000b00000001090001"},
    };
    // A refused request puts its error text where the bytes belong, so a failing row says why.
    for (auto const& [record, bytes] : cases)
        EXPECT_EQ(record ? to_hex(*record) : error_text(record), bytes);
}

TEST(NativeRequests, RefuseValuesThatCannotBeEncoded)
{
    auto const& protocol = NativeProtocol::builtin();
    // One character of four UTF-8 bytes, which shows whether a limit counts characters or bytes.
    constexpr auto rocket = "\U0001F680";
    constexpr auto fine = "";
    constexpr auto bad_slot = "chat channel index must be between 0 and 6";
    constexpr auto too_long = "generated native string exceeds its schema bound";
    constexpr auto bad_name = "toon name must contain 2..=25 characters and 2..=100 UTF-8 bytes";
    constexpr auto bad_count = "temporary presence requires between one and ten toon handles";

    // 255 rockets take 1020 bytes and pass, while 256 letters take only 256 bytes and fail, so a
    // chat message is bounded by its characters. 25 rockets reach both limits of a toon name at
    // once, and a single rocket is too short despite its four bytes. Command 64 is the first that
    // six bits can't hold.
    std::pair<CoreResult<Bytes>, char const*> const cases[] = {
        {encode_chat_leave(7), bad_slot},
        {encode_chat_message(7, "hi"), bad_slot},
        {encode_chat_invite_answer(7, InviteAnswer::Accept), bad_slot},
        {encode_status_change(protocol, 7, 1), bad_slot},
        {encode_chat_message(6, repeated(rocket, 255)), fine},
        {encode_chat_message(6, repeated("a", 256)), too_long},
        {encode_chat_join_private(repeated("a", 32), 1), too_long},
        {encode_chat_join_private("", 1), "private chat channel name cannot be empty"},
        {encode_chat_join_localized(1, 1, "en"), "chat locale must be a four-character FourCC"},
        {encode_toon_select(protocol, repeated(rocket, 25), 1), fine},
        {encode_toon_select(protocol, rocket, 1), bad_name},
        {encode_toon_select(protocol, repeated("a", 26), 1), bad_name},
        {encode_chat_whisper(named("a"), "hi"), "whisper toon name must contain between 2 and 100 UTF-8 bytes"},
        {encode_chat_whisper({WhisperTarget::Wc3Account{}}, "hi"),
         "WC3 whisper target cannot be encoded by StarCraft II"},
        {encode_chat_whisper({WhisperTarget::Name{}}, "hi"), "whisper target has no resolved Battle.net identity"},
        {encode_temporary_presence(protocol, std::vector(10, toon)), fine},
        {encode_temporary_presence(protocol, std::vector(11, toon)), bad_count},
        {encode_temporary_presence(protocol, {}), bad_count},
        {encode_profile_read(1, {}, Bytes(256)), "profile read path is longer than 255 bytes"},
        {encode_cache_stream_request(protocol, 1, "BNET", "ERR", "enUS"),
         "cache stream channel, item, and locale must be four-character FourCCs"},
        {encode_empty_chat_request(64), "value 64 does not fit in 6 bits"},
    };
    // An accepted row must yield `fine`, which replaces the error text that a success doesn't
    // have.
    for (auto const& [record, refusal] : cases)
        EXPECT_EQ(record ? fine : record.error().detail(), refusal);
}

TEST(NativeRequests, RequestsInTheSchemaCanBeDecodedCompletely)
{
    auto const& protocol = NativeProtocol::builtin();
    // Returns a `CoreResult` so that `TRY` can pass decoding errors out to the last two checks.
    auto const decode = [&](Bytes const& record) -> CoreResult<NativeRecord> {
        bsn::BitReader reader(record);
        auto const header = TRY(read_routing_header(reader));
        auto decoded = TRY(decode_client_record(protocol, header, reader));
        // Fewer than eight bits may remain, which is just the fill of the last byte.
        EXPECT_LT(reader.remaining(), 8u);
        return std::move(decoded.record);
    };
    for (auto const& record : {encode_ping(protocol, 5), encode_temporary_presence(protocol, {&toon, 1}),
                               encode_toons_of_friends_request(protocol, 7), encode_channel_list_request(protocol)})
        EXPECT_TRUE(std::holds_alternative<Reflected>(must(decode(must(record)))));

    auto const frame = must(decode(must(encode_message_frame(protocol, 3, 9, hex("0102")))));
    EXPECT_EQ(std::get<ConnectionMessageFrame>(frame).payload, hex("0102"));
    // An encoder exists for this chat leave request, but the schema can't decode its route.
    EXPECT_EQ(error_text(decode(hex("421d"))), "unsupported native record route slot=5 command=2");
    // The bit after command 5 is clear, so no slot follows. Only a command response from the
    // server is read that way.
    EXPECT_EQ(decode(hex("052a")).error().detail(), "native client record has no service slot");
}

} // namespace
} // namespace sc2::native

/*
 * Builds the bodies of Warcraft III messages from players, channels and the clan. Small helpers
 * produce the parts that several messages share, such as a member or a clan id, and the builders
 * nest them as numbered fields. Nothing here sends or changes anything; the caller pairs each body
 * with a method.
 */
#include "realm/wc3/messages.h"

#include "core/battle_tag.h"
#include "core/games/wc3/game.h"
#include "core/games/wc3/records.h"
#include "core/safe_text.h"
#include "realm/account.h"
#include "system/crypto.h"
#include "system/unicode.h"

namespace realm::wc3_message {
namespace {

Message identity(Wc3Player const& player)
{
    return Message().number(1, player.account_id).number(2, wc3::game.title_id).number(3, Account().region);
}

Message member(Wc3Player const& player)
{
    return Message().text(2, player.battle_tag).number(4, 0).number(6, player.account_id).bytes(7, identity(player));
}

Message clan_id(Wc3Clan const& clan)
{
    return Message().text(1, clan.tag).number(2, clan.id);
}

// Ranks aren't stored but follow from the player: the chieftain has the top rank, friends of the
// visitors come one below, and everybody else two below.
std::uint32_t rank_in(Wc3Clan const& clan, Wc3Player const& player)
{
    constexpr auto chieftain = wc3::Wc3ClanMember::chieftain_rank;
    return player.account_id == clan.chieftain ? chieftain : chieftain + (player.is_friend ? 1 : 2);
}

} // namespace

Message auth_session_reply(ByteView session_key, std::size_t players_online)
{
    // The client strips the zero bytes that pad the block, so the statistics must not end with one.
    Message stats;
    // The text comes last because its final byte isn't zero. The statistics must also fit into one
    // 16-byte block: for 300 players they take 3 bytes for the number and 7 for the text, which
    // leaves 6 bytes of padding.
    stats.number(1, players_online).text(2, "realm");
    crypto::AesBlock block{};
    std::ranges::copy(ByteView(stats), block.begin());
    // The hash turns the session key into the 32 bytes that AES-256 needs as its key.
    return Message().bytes(3, crypto::aes256_encrypt_block(crypto::sha512_256({session_key}), block));
}

Message toons(Wc3Player const& player)
{
    return Message().bytes(1, Message().number(1, player.account_id).text(2, player.battle_tag).number(3, 1));
}

Message channel_added(Wc3Channel const& channel)
{
    Message info;
    info.text(1, channel.id).text(2, channel.name);
    for (auto const* const player : channel.members)
        info.bytes(5, member(*player));
    return Message().bytes(1, info);
}

// The body is the same for joining and leaving; only the method it is sent with tells them apart.
Message member_change(Wc3Channel const& channel, Wc3Player const& player)
{
    return Message().text(1, channel.id).bytes(2, member(player));
}

Message presence(Wc3Player const& player)
{
    // A player in a game counts as busy, so `InGame` gives 1, 1, 0 for these three fields and
    // `Away` gives 1, 0, 1.
    Message status;
    status.number(1, player.is_online())
        .number(3, player.mood == Mood::Busy || player.mood == Mood::InGame)
        .number(4, player.mood == Mood::Away);
    return Message().bytes(2, identity(player)).text(4, player.avatar_id).text(5, player.clan_tag).bytes(9, status);
}

Message presence_batch(Players players)
{
    Message batch;
    for (auto const* const player : players)
        batch.bytes(1, presence(*player));
    return batch;
}

Message line(Wc3Channel const& channel, Wc3Player const& speaker, std::string_view text)
{
    // The speaker's name can make a line longer than clients accept.
    auto said = fmt::format("{}: {}", strip_discriminator(speaker.battle_tag), text);
    // Cuts at a character boundary, so that a multi-byte character isn't split at the limit.
    said.resize(unicode::floor_boundary(said, longest_text));
    return Message().text(1, channel.id).bytes(2, Message().text(1, said));
}

// `peer` is the other side from the receiver's point of view: the author for the addressee, and
// the addressee in the author's echo.
Message whisper(Wc3Player const& peer, std::string_view text)
{
    return Message().number(1, peer.account_id).text(2, text).text(3, peer.battle_tag);
}

Message friend_updates(Players players)
{
    Message batch;
    for (auto const* const player : players) {
        Message info;
        info.number(1, player->account_id).text(2, player->battle_tag).number(5, player->is_online());
        // Field 2 marks a removal, so one batch can both add and remove players.
        batch.bytes(1, Message().bytes(1, info).number(2, !player->is_friend));
    }
    return batch;
}

Message my_clan(Wc3Clan const& clan)
{
    Message info;
    info.bytes(1, clan_id(clan)).text(2, clan.name).text(3, clan.message_of_the_day).text(4, clan.description);
    return Message().bytes(2, info);
}

Message clan_members(Wc3Clan const& clan, Players players)
{
    Message reply;
    reply.bytes(1, clan_id(clan));
    for (auto const* const player : players) {
        auto const member_id = Message().number(1, player->account_id).text(3, player->battle_tag);
        reply.bytes(2, Message().bytes(1, member_id).number(2, rank_in(clan, *player)));
    }
    return reply;
}

} // namespace realm::wc3_message

/*
 * Keeps the state of the Warcraft III chat and tells connected visitors about changes to it.
 * Players live in a map and are never erased, so channels and the visitor list can hold plain
 * pointers to them. Residents and visitors go through the same actions, but only a player with a
 * link receives messages. Most actions change the state and notify in a deliberate order, which
 * decides whether the acting player is among those told. Arriving sets the link and departing
 * clears it, and going offline takes a player out of every channel.
 */
#include "realm/wc3/stage.h"

#include "core/games/wc3/game.h"
#include "realm/classic/link.h"
#include "realm/wc3/messages.h"
#include "system/find.h"

namespace realm {
namespace {

namespace method = wc3::method;

// The order matters: the first name becomes the channel that clients join automatically, and the
// position determines the id.
constexpr std::string_view channel_names[] = {"Town Square", "Looking for Team", "Custom Games",
                                              "Strategy",    "The Tavern",       "Clan Recruitment"};

constexpr std::uint64_t portrait_count = 62;
/// Above the account ids of residents and visitors.
constexpr std::uint64_t first_stranger_id = 1ull << 40;

// Without a link this does nothing, so callers needn't distinguish residents from visitors.
void tell(Wc3Player const& player, classic::Method called, ByteView body)
{
    if (player.link)
        player.link->notify(called, body);
}

void tell(Wc3Channel const& channel, classic::Method called, ByteView body)
{
    for (auto const* const member : channel.members)
        tell(*member, called, body);
}

} // namespace

Wc3Stage::Wc3Stage()
    : clan_{
          .id = 7,
          .tag = "NITE",
          .name = "Night Shift",
          .message_of_the_day = "Clan war on Thursday at eight. Bring a second hero.",
          .description = "For those who play once the house is asleep.",
          .chieftain = resident_named("Kestrel").account_id(),
      }
{
    // The size is read before the new channel is added, so the ids run from "channel-1" to
    // "channel-6".
    for (auto const name : channel_names)
        channels_.push_back({fmt::format("channel-{}", channels_.size() + 1), std::string(name)});
}

// People

Wc3Player& Wc3Stage::player(std::uint64_t account_id, std::string battle_tag)
{
    // A known player is returned unchanged, and the battle tag passed in is then ignored.
    if (auto* const known = find(account_id))
        return *known;
    // The product is reduced first, so the result lies between p001 and p062. Account id 10 gives
    // 70 % 62 = 8 and thus "p009".
    auto const avatar_id = fmt::format("p{:03}", 1 + account_id * 7 % portrait_count);
    return players_[account_id] = {account_id, std::move(battle_tag), avatar_id, "", Mood::Offline};
}

Wc3Player* Wc3Stage::find(std::uint64_t account_id)
{
    return find_value(players_, account_id);
}

// The result is ordered by account id, as the map is, so created strangers come last.
std::vector<Wc3Player*> Wc3Stage::players_who(std::function<bool(Wc3Player const&)> const& fits)
{
    std::vector<Wc3Player*> found;
    for (auto& [account_id, player] : players_)
        if (fits(player))
            found.push_back(&player);
    return found;
}

void Wc3Stage::set_mood(Wc3Player& player, Mood mood)
{
    player.mood = mood;
    // Leaving comes before the presence message. An offline player then shares no channel with
    // anyone, so visitors there see a departure instead of a presence change; friends are still
    // reported below.
    if (!player.is_online())
        for (auto& channel : channels_)
            leave(player, channel);
    tell_presence(player);
    if (player.is_friend)
        tell_friend(player);
}

void Wc3Stage::set_friend(Wc3Player& player, bool is_friend)
{
    player.is_friend = is_friend;
    tell_friend(player);
}

/// Notifies each visitor who shares a channel with the player, once.
void Wc3Stage::tell_presence(Wc3Player& player)
{
    for (auto const* const visitor : visitors_)
        if (std::ranges::any_of(channels_,
                                [&](auto& channel) { return channel.holds(player) && channel.holds(*visitor); }))
            tell(*visitor, method::member_presence, wc3_message::presence(player));
}

void Wc3Stage::tell_friend(Wc3Player& player)
{
    for (auto const* const visitor : visitors_)
        tell(*visitor, method::batch_friend_updated, wc3_message::friend_updates(std::array{&player}));
}

// Channels

Wc3Channel* Wc3Stage::channel_named(std::string_view name)
{
    return first_with(channels_, name, &Wc3Channel::name);
}

Wc3Channel* Wc3Stage::channel_with_id(std::string_view id)
{
    return first_with(channels_, id, &Wc3Channel::id);
}

void Wc3Stage::enter(Wc3Player& player, Wc3Channel& channel)
{
    if (!player.is_online() || channel.holds(player))
        return;
    // The others are told before the player is added, so that a visitor doesn't hear of their own
    // arrival. They get the channel with its full member list instead, themselves included.
    tell(channel, method::member_joined, wc3_message::member_change(channel, player));
    tell(channel, method::member_presence, wc3_message::presence(player));
    channel.members.push_back(&player);
    if (player.link) {
        tell(player, method::channel_added, wc3_message::channel_added(channel));
        tell(player, method::batch_update_member_presence, wc3_message::presence_batch(channel.members));
    }
}

std::vector<Wc3Player*> Wc3Stage::populate(Wc3Channel& channel, std::size_t count)
{
    std::vector<Wc3Player*> strangers;
    while (strangers.size() < count) {
        // Each new player enlarges the map, so the number differs every time. With 30 players
        // known, the next strangers are Peon30 and Peon31.
        auto const number = static_cast<std::uint32_t>(players_.size());
        auto& stranger = player(first_stranger_id + number, battle_tag_of(fmt::format("Peon{}", number), number));
        // A new player is offline, and `enter` would turn them away.
        stranger.mood = Mood::Available;
        enter(stranger, channel);
        strangers.push_back(&stranger);
    }
    return strangers;
}

void Wc3Stage::leave(Wc3Player& player, Wc3Channel& channel)
{
    // The player is removed first and so isn't told. A player who wasn't in the channel causes no
    // message.
    if (std::erase(channel.members, &player) > 0)
        tell(channel, method::member_left, wc3_message::member_change(channel, player));
}

void Wc3Stage::put_out(Wc3Player& player, Wc3Channel& channel)
{
    // Must come before `leave`, after which the channel no longer holds the player.
    if (channel.holds(player))
        tell(player, method::channel_removed, wc3::Message().text(1, channel.id));
    leave(player, channel);
}

void Wc3Stage::say(Wc3Player const& speaker, Wc3Channel const& channel, std::string_view text)
{
    if (!channel.holds(speaker))
        return;
    // The listener gets the bare text, without the speaker's name. The message below also reaches
    // the speaker, who is a member.
    notify_listener(&channel, text);
    tell(channel, method::channel_message, wc3_message::line(channel, speaker, text));
}

void Wc3Stage::whisper(Wc3Player const& from, Wc3Player const& to, std::string_view text)
{
    if (!from.is_online() || !to.is_online())
        return;
    notify_listener(&to, text);
    tell(from, method::whisper_echo_received, wc3_message::whisper(to, text));
    tell(to, method::whisper_received, wc3_message::whisper(from, text));
}

// The clan

std::vector<Wc3Player*> Wc3Stage::clan_members()
{
    return players_who([&](Wc3Player const& player) { return player.clan_tag == clan_.tag; });
}

void Wc3Stage::set_clan_tag(Wc3Player& player, std::string tag)
{
    // Both comparisons are needed before the tag is moved. Other changes of tag show up only in
    // presence; joining or leaving this clan also affects its roster.
    bool const was_member = player.clan_tag == clan_.tag;
    bool const is_member = tag == clan_.tag;
    player.clan_tag = std::move(tag);
    tell_presence(player);
    if (is_member == was_member)
        return;
    // An empty message tells the player that they no longer have a clan. The signal after it
    // reaches only visitors who carry the tag now, so a player who has just left doesn't get it.
    tell(player, method::received_my_clan, is_member ? wc3_message::my_clan(clan_) : wc3::Message());
    tell_clan(method::clan_roster_signals[0], {});
}

void Wc3Stage::set_message_of_the_day(std::string text)
{
    clan_.message_of_the_day = std::move(text);
    tell_clan(method::received_my_clan, wc3_message::my_clan(clan_));
}

void Wc3Stage::tell_clan(classic::Method called, ByteView body)
{
    for (auto const* const visitor : visitors_)
        if (visitor->clan_tag == clan_.tag)
            tell(*visitor, called, body);
}

// Visitors

Wc3Player& Wc3Stage::arrive(Account const& account, ClassicLink& link)
{
    auto& visitor = player(account);
    // The old connection must be departed first, or the player would be listed twice among the
    // visitors and keep their old channels.
    if (visitor.link) {
        visitor.link->cut();
        depart(visitor);
    }
    // Done before the link is set, so that these changes reach others while the new client hears
    // nothing ahead of `subscribed`.
    set_mood(visitor, Mood::Available);
    set_clan_tag(visitor, clan_.tag);

    visitor.link = &link;
    visitors_.push_back(&visitor);
    tell(visitor, method::subscribed, {});
    tell(visitor, method::batch_friend_updated, wc3_message::friend_updates(players_who(&Wc3Player::is_friend)));
    tell(visitor, method::received_my_clan, wc3_message::my_clan(clan_));
    return visitor;
}

void Wc3Stage::depart(Wc3Player& visitor)
{
    // Cleared first, so that nothing sent while going offline reaches the closing connection. The
    // link passed to `arrive` must live until this point.
    visitor.link = nullptr;
    std::erase(visitors_, &visitor);
    set_mood(visitor, Mood::Offline);
}

/// Most residents join the first channel, and each joins one other.
void bring_in_cast(Wc3Stage& stage)
{
    auto& channels = stage.channels();
    std::size_t turn = 0;
    for (auto const& resident : cast()) {
        auto& player = stage.player(resident);
        player.mood = resident.mood;
        player.clan_tag = resident.clan_tag;
        player.is_friend = resident.relation != Relation::Stranger && resident.relation != Relation::Blocked;
        // Strangers on turns 1, 5, 9 and so on skip the first channel; friends never do. The
        // second channel rotates through the other five: turn 0 gives index 1, turn 4 index 5,
        // turn 5 index 1 again. Offline residents use up a turn, but `enter` keeps them out.
        if (player.is_friend || turn % 4 != 1)
            stage.enter(player, channels.front());
        stage.enter(player, channels[1 + turn++ % (channels.size() - 1)]);
    }
}

} // namespace realm

/*
 * Holds the state of the chat and tells connected players about each change to it. A player's
 * `room` and the room's `members` point at each other, and `enter` and `leave` change both
 * together. Notifications about a channel go through `tell_others`, which finds the audience
 * through the actor's current room, so the actor must be in the room when it is called. Residents
 * have no link and are skipped when messages go out, but they are otherwise handled like visitors.
 */
#include "realm/scr/stage.h"

#include "realm/scr/portrayal.h"
#include "system/find.h"
#include "system/unicode.h"

namespace realm {
namespace {

using namespace scr::message;
using scr::ScrChatKind;
namespace method = scr::method;

/// Every fourth player has no avatar.
std::optional<std::string> avatar_by_number(std::size_t number)
{
    constexpr std::array files{"avatar_terran_marine.jpg", "avatar_zerg_queen.jpg", "avatar_protoss_zealot.jpg"};
    // The remainder runs from 0 to 3 and the files from 0 to 2: number 4 gives 0, the marine,
    // while 7 gives 3, no avatar.
    auto const choice = number % (files.size() + 1);
    return choice < files.size() ? std::optional<std::string>(files[choice]) : std::nullopt;
}

} // namespace

MessageReceived line_of(ScrChatKind kind, ScrPlayer const& other_person, std::string const& text)
{
    return {static_cast<std::uint64_t>(kind), other_person.name, text, other_person.account_id};
}

void bring_in_cast(ScrStage& stage)
{
    for (auto const& resident : cast()) {
        // The count is taken before the player is added, so the first resident on an empty stage
        // gets number 0.
        auto& player =
            stage.add({std::string(resident.name), resident.account_id(), resident.battle_tag(), resident.mood,
                       resident.relation == Relation::AccountFriend, avatar_by_number(stage.players().size())});
        if (player.mood != Mood::Offline)
            stage.enter(player, stage.public_channel());
    }
    stage.public_channel().channel_operator = stage.find("Kestrel");
}

// The public channel must stay the first element, because `public_channel` returns the front.
ScrStage::ScrStage() : rooms_{{public_channel_id, "Public Chat 1", true}} {}

ScrPlayer& ScrStage::add(ScrPlayer player)
{
    // Rooms and visits keep pointers to players. A deque that grows at its end leaves its elements
    // where they are, which a vector would not.
    return players_.emplace_back(std::move(player));
}

ScrPlayer& ScrStage::player_of(Account const& account)
{
    if (auto* const known = find(account.id))
        return *known;
    // Names must be unique, so an account whose name is taken goes by its BattleTag instead. The
    // check ignores case and also covers other players' BattleTags.
    return add({.name = find(account.name) ? account.battle_tag : account.name,
                .account_id = account.id,
                .battle_tag = account.battle_tag,
                .avatar_id = avatar_by_number(account.id)});
}

ScrPlayer* ScrStage::find(std::string_view name)
{
    // An exact name wins over a match that ignores case or is by BattleTag, even if the other
    // player was added earlier.
    if (auto* const exact = first_where(players_, [&](auto& player) { return player.name == name; }))
        return exact;
    return first_where(players_, [wanted = unicode::to_lower(name)](auto& player) {
        return unicode::to_lower(player.name) == wanted || unicode::to_lower(player.battle_tag) == wanted;
    });
}

ScrPlayer* ScrStage::find(std::uint64_t account_id)
{
    return first_where(players_, [&](auto& player) { return player.account_id == account_id; });
}

ScrRoom* ScrStage::channel(std::uint64_t id)
{
    return first_where(rooms_, [&](auto& room) { return room.id == id; });
}

ScrRoom& ScrStage::channel(std::string_view name)
{
    auto const wanted = unicode::to_lower(name);
    if (auto* const open = first_where(rooms_, [&](auto& room) { return unicode::to_lower(room.name) == wanted; }))
        return *open;
    // Ids count up from the last channel's: the first one created after public channel 9 gets 10.
    return rooms_.emplace_back(ScrRoom{rooms_.back().id + 1, std::string(name)});
}

// Coming and going

void ScrStage::enter(ScrPlayer& player, ScrRoom& room)
{
    // Entering the current channel again changes nothing. Without this check the others would see
    // the player leave and come back.
    if (player.room == &room)
        return;
    leave(player);
    // This must be tested before the player is added to `members`. The first to enter an empty
    // private channel becomes its operator, and the message below already shows that.
    if (room.members.empty() && !room.is_public)
        room.channel_operator = &player;
    player.room = &room;
    room.members.push_back(&player);
    tell_others(player, method::member_joined, proto::encode(MemberNews{room.id, member_of(player)}));
}

void ScrStage::leave(ScrPlayer& player)
{
    if (!player.room)
        return;
    // The others must be told while `room` is still set, since both the audience and the id come
    // from it. The next line clears it and removes the player from the old room's members.
    tell_others(player, method::member_left, proto::encode(MemberLeft{player.room->id, player.name}));
    std::erase(std::exchange(player.room, nullptr)->members, &player);
}

void ScrStage::throw_out(ScrPlayer& player)
{
    // The player is told before leaving, because the id is gone afterwards.
    if (player.room)
        tell(player, method::channel_left, ChannelLeft{player.room->id});
    leave(player);
}

void ScrStage::set_mood(ScrPlayer& player, Mood mood)
{
    player.mood = mood;
    // Leaving clears `room`, so a player who goes offline causes a departure message and no member
    // update. The friend update below still goes out.
    if (mood == Mood::Offline)
        leave(player);
    if (player.room) {
        MemberNews const news{player.room->id, member_of(player)};
        tell_others(player, method::member_updated, proto::encode(news));
        tell(player, method::member_updated, news);
    }
    if (player.is_friend) {
        // Friends are seen by every visitor, whichever channel they are in, so this goes to all
        // players with a link.
        for (auto const& visitor : players_)
            tell(visitor, classic::method::batch_friend_updated, BatchFriendUpdated{{friend_update_of(player)}});
    }
}

// Messages

void ScrStage::say(ScrPlayer const& speaker, std::string const& text)
{
    notify_listener(speaker.room, text);
    auto const line = line_of(ScrChatKind::Talk, speaker, text);
    tell_others(speaker, method::message_received, proto::encode(line));
    if (scr::own_lines_echoed)
        tell(speaker, method::message_received, line);
}

void ScrStage::emote(ScrPlayer const& actor, std::string const& text)
{
    notify_listener(actor.room, text);
    auto const line = line_of(ScrChatKind::Emote, actor, text);
    tell_others(actor, method::message_received, proto::encode(line));
    tell(actor, method::message_received, line);
}

void ScrStage::whisper_by_name(ScrPlayer const& from, ScrPlayer const& to, std::string const& text)
{
    notify_listener(&to, text);
    tell(to, method::message_received, line_of(ScrChatKind::Whisper, from, text));
}

void ScrStage::whisper_by_account(ScrPlayer const& from, ScrPlayer const& to, std::string const& text)
{
    notify_listener(&to, text);
    // Each side receives the other's account: the recipient sees the author's id and BattleTag,
    // and the echo carries the recipient's.
    tell(to, classic::method::whisper_received, AccountWhisper{from.account_id, text, from.battle_tag});
    tell(from, classic::method::whisper_echo_received, AccountWhisper{to.account_id, text, to.battle_tag});
}

void ScrStage::announce(ScrPlayer const& to, ScrChatKind kind, std::string const& text)
{
    // The sender's name and account stay unset, since no player wrote this.
    tell(to, method::message_received, MessageReceived{.kind = static_cast<std::uint64_t>(kind), .text = text});
}

void ScrStage::tell_others(ScrPlayer const& actor, classic::Method method, ByteView body)
{
    if (!actor.room)
        return;
    for (auto const* const member : actor.room->members) {
        if (member != &actor && member->link)
            member->link->notify(method, body);
    }
}

} // namespace realm

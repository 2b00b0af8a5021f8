/*
 * Turns member lists, messages and activity into feed events, comparing each list with what the
 * channel held before. `by_handle` brings a report into a map, and `diff_roster` stores it and
 * picks a full roster, a delta or nothing. Both models announce a channel before its first roster,
 * and drop lines while they don't know the channel. After `forget_syncs`, the next report of a
 * known channel gives a full roster.
 */
#include "app/uplink/classic_model.h"

#include "core/battle_tag.h"
#include "core/games/scr/attributes.h"
#include "system/bytes.h"
#include "system/fnv.h"

#include <algorithm>
#include <utility>

namespace app {
namespace {

using Activity = wc3::Wc3Activity;

/// In the order of `scr::ScrPresence` and of `wc3::Wc3Status`.
constexpr std::string_view scr_presence_words[] = {"available", "away", "busy", "in_game", "in_lobby"};
// The two lists start differently: 1 is "away" above and "available" here.
constexpr std::string_view wc3_presence_words[] = {"offline", "available", "away", "busy"};

std::string private_key(std::string const& channel_name)
{
    return "private:" + channel_name;
}

LiveFeedMember member_of(wc3::Wc3ChannelMember const& member)
{
    // The feed's handle is a hash of the game's handle. The fixed byte order makes the hash
    // independent of the machine.
    Bytes id;
    append_little_endian(id, member.handle);
    return {
        .handle = fnv1a(as_text(id)),
        .name = std::string(strip_discriminator(member.name)),
        .clan_tag = member.clan_abbreviation,
        .presence = wc3_presence_words[static_cast<std::size_t>(member.status)],
        .avatar = member.avatar_id,
    };
}

template <class Member>
MembersByHandle by_handle(std::vector<Member> const& members, auto convert)
{
    MembersByHandle users;
    for (auto const& member : members) {
        auto user = convert(member);
        // Of two members with the same handle, the later one stays.
        users.insert_or_assign(user.handle, std::move(user));
    }
    return users;
}

feed::Notice notice_of(LiveFeedChannel channel, std::string_view name, std::string_view deed)
{
    return {std::move(channel), "information", std::string(strip_discriminator(name)).append(deed)};
}

// `Wc3FeedModel::project` publishes just the kinds that have an overload of `event_of`. Whispers
// have none, and adding one would send them to the feed.
LiveFeedEvent event_of(LiveFeedChannel channel, Activity::ChannelLeft const&)
{
    return feed::Left{std::move(channel)};
}

LiveFeedEvent event_of(LiveFeedChannel channel, Activity::MemberJoined const& joined)
{
    return notice_of(std::move(channel), joined.name, " entered the channel.");
}

LiveFeedEvent event_of(LiveFeedChannel channel, Activity::MemberLeft const& left)
{
    return notice_of(std::move(channel), left.name.value_or("A player"), " left the channel.");
}

LiveFeedEvent event_of(LiveFeedChannel channel, Activity::ChannelNotice const& line)
{
    return feed::Message{.channel = std::move(channel), .body = feed::capped_body(line.text)};
}

} // namespace

std::optional<LiveFeedEvent> ProjectedChannel::diff_roster(std::string const& shown_name, MembersByHandle present)
{
    auto const before = std::exchange(users, std::move(present));
    // `synced` is set on either path. When it was unset, the whole roster goes out even if nothing
    // changed. Otherwise the handles decide: from {1, 2} to {1, 3} gives a roster, while {1, 2}
    // with 2 now away gives a delta.
    if (std::exchange(synced, true) &&
        std::ranges::equal(before, users, [](auto const& one, auto const& other) { return one.first == other.first; }))
        return feed::RosterDelta::between({key, shown_name}, before, users);
    return feed::Roster::of({key, shown_name}, users);
}

// Remastered

LiveFeedEvents ScrFeedModel::project(scr::ScrChannelSnapshot const& snapshot)
{
    LiveFeedEvents events;
    // From channel 7 to channel 9, this publishes the departure from 7 before the code below joins
    // 9. A repeated report of having left finds no channel and yields nothing.
    if (channel_ && (channel_id_ != snapshot.id || snapshot.left))
        events.push_back(feed::Left{{std::exchange(channel_, std::nullopt)->key}});
    if (snapshot.left)
        return events;
    if (!channel_) {
        channel_id_ = snapshot.id;
        channel_ = {snapshot.is_public ? "public:" + std::to_string(snapshot.id) : private_key(snapshot.name)};
        events.push_back(feed::Joined{{channel_->key, snapshot.title()}});
    }
    auto users = by_handle(snapshot.members, [this](auto const& member) { return member_of(member); });
    if (auto change = channel_->diff_roster(snapshot.title(), std::move(users)))
        events.push_back(*std::move(change));
    return events;
}

std::optional<LiveFeedEvent> ScrFeedModel::project(scr::ScrChatMessage const& message) const
{
    using enum scr::ScrChatKind;
    if (!channel_)
        return {};
    auto body = feed::capped_body(message.text.value_or(""));
    if (message.kind == Broadcast || message.kind == Information)
        return feed::Notice{{channel_->key}, message.kind == Broadcast ? "broadcast" : "information", std::move(body)};
    // Lets through talk and emotes with a sender, so whispers and alerts stay out of the feed.
    if ((message.kind != Talk && message.kind != Emote) || !message.sender)
        return {};
    // The handle comes from the name as in `member_of`, which ties the message to its sender in
    // the roster.
    return feed::Message{
        .channel = {channel_->key},
        .subkind = message.kind == Emote ? std::optional<std::string_view>("emote") : std::nullopt,
        .sender = LiveFeedMember{scr::scr_member_id(*message.sender), message.sender},
        .body = std::move(body),
    };
}

void ScrFeedModel::forget_syncs()
{
    // The channel and its users stay, so that the next report is not announced as a new channel.
    if (channel_)
        channel_->synced = false;
}

LiveFeedMember ScrFeedModel::member_of(scr::ScrMember const& member) const
{
    // Without an own battle tag, `is_local` is false rather than absent.
    return {
        .handle = scr::scr_member_id(member.name),
        .name = member.name,
        .presence = scr_presence_words[static_cast<std::size_t>(scr::attributes::presence_of(member))],
        .is_local = own_battle_tag_ && scr::attributes::has_battle_tag(member, *own_battle_tag_),
        .avatar = scr::attributes::avatar_text(member),
        .is_operator = member.is_operator,
    };
}

// Warcraft III

LiveFeedEvents Wc3FeedModel::project(wc3::Wc3ChannelRoster const& roster)
{
    LiveFeedEvents events;
    // Asked before `operator[]`, which adds the slot.
    bool const is_new = !channels_.contains(roster.slot);
    auto& channel = channels_[roster.slot];
    channel.key = private_key(roster.name);
    if (is_new)
        events.push_back(feed::Joined{{channel.key, roster.name}});
    if (auto change = channel.diff_roster(roster.name, by_handle(roster.members, member_of)))
        events.push_back(*std::move(change));
    return events;
}

std::optional<LiveFeedEvent> Wc3FeedModel::project(Activity const& activity)
{
    auto const in_channel = [this](auto const& item) -> std::optional<LiveFeedEvent> {
        if constexpr (requires { event_of({}, item); })
            if (auto const channel = channels_.find(item.slot); channel != channels_.end())
                return event_of({channel->second.key}, item);
        return {};
    };
    // The event has to be made before the channel is erased, since it needs the key.
    auto event = std::visit(in_channel, activity.what);
    if (auto const* const left = std::get_if<Activity::ChannelLeft>(&activity.what))
        channels_.erase(left->slot);
    return event;
}

void Wc3FeedModel::forget_syncs()
{
    for (auto& [slot, channel] : channels_)
        channel.synced = false;
}

} // namespace app

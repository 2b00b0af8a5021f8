/*
 * Applies notifications to the chat state: `apply` picks the handler by method, the handler
 * decodes the body, and the result goes into the channel, the message lists or the friends. News
 * of members and of leaving counts only if `is_here` accepts its channel id, so a channel must
 * have been entered first. Whispers by account id take their name from `whisper_names_`, and those
 * by name look for a friend among the channel's members. A body that can't be decoded leaves
 * through `TRY` before any state is touched.
 */
#include "core/games/scr/session.h"

#include "core/games/scr/attributes.h"
#include "core/games/scr/reading.h"
#include "core/safe_text.h"
#include "system/unicode.h"

#include <algorithm>

namespace scr {

CoreResult<> ScrSession::apply(classic::Method called, ByteView body)
{
    using Handler = CoreResult<> (ScrSession::*)(ByteView);
    // Holds addresses because the methods of `protocol.h` are only declared here: their addresses
    // are constant expressions, their values are not.
    static constexpr std::pair<classic::Method const*, Handler> notifications[] = {
        {&method::message_received, &ScrSession::on_message},
        {&method::member_joined, &ScrSession::on_member_news},
        {&method::member_updated, &ScrSession::on_member_news},
        {&method::member_left, &ScrSession::on_member_left},
        {&method::channel_entered, &ScrSession::on_channel_entered},
        {&method::channel_left, &ScrSession::on_channel_left},
        {&classic::method::whisper_received, &ScrSession::on_whisper},
        {&classic::method::whisper_echo_received, &ScrSession::on_whisper_echo},
        {&classic::method::batch_friend_updated, &ScrSession::on_friends},
    };
    for (auto const& [known, handler] : notifications) {
        if (*known == called)
            return (this->*handler)(body);
    }
    return {};
}

// The channel

bool ScrSession::enter(message::ChannelInfo const& info)
{
    auto entered = read_channel(info);
    if (!entered)
        return false;
    // Must precede `channel.enter`, after which both ids would be equal. Going from channel 9 to
    // 10 moves the waiting lines behind those of earlier changes; a new snapshot of 9 leaves them
    // in place.
    if (channel.snapshot() && channel.snapshot()->id != entered->id)
        std::ranges::move(std::exchange(chat_messages, {}), std::back_inserter(messages_before_channel));
    // Copied before the members are added, because `channels` keeps none.
    channels.insert_or_assign(entered->id, *entered);
    for (auto const& member : info.member)
        entered->members.push_back(read_member(member));
    channel.enter(*std::move(entered));
    return true;
}

bool ScrSession::is_here(std::optional<std::uint64_t> channel_id) const
{
    // An absent id is refused first, as two empty optionals compare equal.
    return channel_id && channel_id == channel.joined_id();
}

CoreResult<> ScrSession::on_channel_entered(ByteView body)
{
    if (!enter(TRY(proto::decode<message::ChannelEntered>(body)).channel))
        return fail(CoreError::ClassicWire, "the channel has no id");
    return {};
}

CoreResult<> ScrSession::on_channel_left(ByteView body)
{
    if (!is_here(TRY(proto::decode<message::ChannelLeft>(body)).id))
        return {};
    channel.leave();
    // The snapshot outlives `leave`, so its title can still be read.
    chat_messages.push_back(
        {.kind = ScrChatKind::Alert, .text = fmt::format("You are no longer in {}.", channel.snapshot()->title())});
    return {};
}

CoreResult<> ScrSession::on_member_news(ByteView body)
{
    auto const news = TRY(proto::decode<message::MemberNews>(body));
    if (is_here(news.id))
        channel.put(read_member(news.member));
    return {};
}

CoreResult<> ScrSession::on_member_left(ByteView body)
{
    auto const news = TRY(proto::decode<message::MemberLeft>(body));
    // `read_member` stored the cleaned name, so the raw one might match nobody.
    if (is_here(news.id))
        channel.remove(safe_text(news.name));
    return {};
}

// Lines

CoreResult<> ScrSession::on_message(ByteView body)
{
    auto line = read_chat_message(TRY(proto::decode<message::MessageReceived>(body)));
    if (!line.text)
        return fail(CoreError::ClassicWire, "the message has no text");
    if (line.kind == ScrChatKind::Whisper && line.sender && !line.account_id)
        line.account_id = friend_named(*line.sender);
    chat_messages.push_back(std::move(line));
    return {};
}

CoreResult<> ScrSession::take_whisper(ByteView body, Direction direction)
{
    auto const whisper = TRY(proto::decode<message::AccountWhisper>(body));
    auto text = safe_text(whisper.text);
    // Checked before `whisper_names_` changes, so a refused whisper leaves no name behind.
    if (!whisper.account_id || text.empty())
        return fail(CoreError::ClassicWire, "the whisper has no account id or no text");
    // Stored before `name_of_account` looks, so that this whisper already shows the name it
    // brings.
    if (auto name = safe_optional_text(whisper.name))
        whisper_names_.insert_or_assign(*whisper.account_id, *std::move(name));
    chat_messages.push_back({ScrChatKind::Whisper, name_of_account(*whisper.account_id), std::move(text),
                             narrow_id(whisper.account_id), direction == Direction::Outgoing});
    return {};
}

std::string ScrSession::name_of_account(std::uint64_t id) const
{
    auto const known = whisper_names_.find(id);
    return known != whisper_names_.end() ? known->second : fmt::format("Battle.net account {}", id);
}

// Learns first, then looks up. If member "Bo" has the BattleTag of friend 2, "bo" is stored with
// 2, and a later whisper from "Bo" finds it even when Bo has left the channel.
std::optional<std::uint32_t> ScrSession::friend_named(std::string_view name)
{
    auto const key = unicode::to_lower(name);
    static std::vector<ScrMember> const nobody;
    for (auto const& member : channel.snapshot() ? channel.snapshot()->members : nobody) {
        if (unicode::to_lower(member.name) != key)
            continue;
        for (auto const& [id, entry] : friends)
            if (entry.account_id && attributes::has_battle_tag(member, entry.name))
                friends_who_whispered_.insert_or_assign(key, *entry.account_id);
    }
    auto const found = friends_who_whispered_.find(key);
    return found == friends_who_whispered_.end() ? std::nullopt : std::optional(found->second);
}

// Friends

CoreResult<> ScrSession::on_friends(ByteView body)
{
    auto const batch = TRY(proto::decode<message::BatchFriendUpdated>(body));
    bool changed = false;
    // `|=` doesn't short-circuit, so updates after the first change are applied too.
    for (auto const& update : batch.update)
        changed |= update_friend(update);
    friends_revision += changed;
    return {};
}

bool ScrSession::update_friend(message::FriendUpdate const& update)
{
    auto const& info = update.info;
    auto const role = update.role.value_or(message::FriendUpdate::Keep);
    if (!info.account_id)
        return false;
    // An unknown role, such as 2, changes nothing, and removing an unknown friend is no change.
    if (role != message::FriendUpdate::Keep)
        return role == message::FriendUpdate::Remove && friends.erase(*info.account_id) > 0;

    // A known friend's entry stays as it is here, so its name can stand in for an absent
    // BattleTag. An absent detail is cleared.
    auto const [entry, is_new] = friends.try_emplace(*info.account_id, ScrFriend{name_of_account(*info.account_id)});
    ScrFriend const now{safe_optional_text(info.battle_tag).value_or(entry->second.name),
                        safe_optional_text(info.detail), narrow_id(info.account_id), read_friend_status(info)};
    // `is_new` matters when the first record equals the placeholder: friend 2^40, online, without
    // BattleTag or detail.
    return std::exchange(entry->second, now) != now || is_new;
}

} // namespace scr

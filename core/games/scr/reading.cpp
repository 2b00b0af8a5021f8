/*
 * Turns decoded wire messages into the records of `records.h`. Texts pass through `safe_text` or
 * `safe_optional_text`, ids through `narrow_id`, and an absent flag becomes false. The functions
 * share no state, so they can be called in any order. A bad id makes `read_channel` refuse the
 * whole channel, while `read_chat_message` only drops the id and keeps the line.
 */
#include "core/games/scr/reading.h"

#include "core/safe_text.h"

#include <utility>

namespace scr {

std::optional<std::uint32_t> narrow_id(std::optional<std::uint64_t> id)
{
    // Too large an id becomes absent instead of being cut off: 2^32 + 9 would otherwise pass for
    // 9.
    return id && std::in_range<std::uint32_t>(*id) ? std::optional(static_cast<std::uint32_t>(*id)) : std::nullopt;
}

ScrMember read_member(message::ChannelMember const& sent)
{
    ScrMember member{.name = safe_text(sent.name), .is_operator = sent.is_operator.value_or(false)};
    for (auto const& attribute : sent.attribute)
        member.attributes.emplace_back(safe_text(attribute.name), safe_text(attribute.value));
    return member;
}

std::optional<ScrChannelSnapshot> read_channel(message::ChannelInfo const& info)
{
    auto const id = narrow_id(info.id);
    if (!id)
        return std::nullopt;
    return ScrChannelSnapshot{*id, safe_text(info.name), safe_optional_text(info.display_name),
                              info.is_public.value_or(false)};
}

ScrChatMessage read_chat_message(message::MessageReceived const& sent)
{
    // A missing kind might mean 0, a whisper. So unknown kinds become alerts, which are shown but never published.
    bool const is_known = sent.kind && *sent.kind <= static_cast<std::uint64_t>(ScrChatKind::Emote);
    return {.kind = is_known ? static_cast<ScrChatKind>(*sent.kind) : ScrChatKind::Alert,
            .sender = safe_optional_text(sent.sender),
            .text = safe_optional_text(sent.text),
            .account_id = narrow_id(sent.account_id),
            .outgoing = sent.outgoing.value_or(false)};
}

ScrFriendStatus read_friend_status(message::FriendInfo const& info)
{
    // An absent `online` also differs from 1, so the friend is offline whatever the activity says.
    if (info.online != 1U)
        return ScrFriendStatus::Offline;
    switch (info.activity.value_or(0)) {
    case message::FriendInfo::InGame: return ScrFriendStatus::InGame;
    case message::FriendInfo::InOtherProgram: return ScrFriendStatus::InOtherProgram;
    // No activity, or an unknown one such as 2, still means online.
    default: return ScrFriendStatus::Online;
    }
}

std::optional<ScrProfileAvatar> read_avatar(message::AvatarResponse const& response)
{
    ScrProfileAvatar avatar{safe_optional_text(response.avatar_id), safe_optional_text(response.avatar_url)};
    // With neither field the record equals a default one and counts as no avatar.
    return avatar == ScrProfileAvatar{} ? std::nullopt : std::optional(std::move(avatar));
}

} // namespace scr

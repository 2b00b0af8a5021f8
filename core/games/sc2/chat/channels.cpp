#include "core/games/sc2/chat/channels.h"

#include "core/games/sc2/chat/diagnostics.h"
#include "core/games/sc2/chat/link.h"
#include "core/games/sc2/chat/people.h"
#include "core/games/sc2/native/requests.h"
#include "system/find.h"

namespace sc2::chat {

ChannelSlot const* Channels::find(std::uint8_t channel_index) const
{
    return find_value(slots_, channel_index);
}

CoreResult<> Channels::join(ConversationKey key)
{
    auto const token = unused_token();
    auto request = encode_join(key, token);
    if (!request)
        link_.report(JoinFailed{.key = key});
    TRY(link_.send(std::move(request)));
    pending_joins_.add(token, std::move(key), link_.clock.now());
    return {};
}

CoreResult<> Channels::leave(std::uint8_t channel_index)
{
    if (!find(channel_index))
        return fail(CoreError::Native, "chat channel is not joined");
    TRY(link_.send(native::encode_chat_leave(channel_index)));
    slots_.erase(channel_index);
    return {};
}

CoreResult<> Channels::on_join_answer(ChatJoin const& answer)
{
    auto key = TRY(pending_joins_.claim(answer, link_.clock.now()));
    if (!answer.success) {
        link_.report(JoinFailed{std::move(key), answer.reason});
        return {};
    }
    if (key)
        TRY(check_public_join(*key, answer));
    auto const seat = TRY(chat_join_outcome(answer));

    auto& slot = slots_[seat.channel_index];
    if (!key && answer.channel_name_id)
        key = ConversationKey::Public{*answer.channel_name_id};
    if (!key)
        key = slot.key;

    if (key) {
        enter(*key, seat, answer.channel_shard_index);
    } else {
        slot.local_member = seat.member_handle;
        party_trace(link_.environment,
                    fmt::format("accepted auxiliary chat channel {} without a visible locator", seat.channel_index));
    }
    return {};
}

void Channels::on_membership(ChatMembership const& membership)
{
    auto const index = membership.channel_index;
    auto& slot = slots_[index];
    people_.report(apply_membership_changes(slot, membership, index));
    slot.roster_owed = true;
    if (removes_the_user(membership, slot))
        slots_.erase(index);
}

void Channels::enter(ConversationKey const& key, Seat seat, std::optional<std::uint16_t> shard)
{
    slots_[seat.channel_index] = ChannelSlot{.key = key, .local_member = seat.member_handle};
    link_.report(ChannelJoined{key, shard, seat.member_handle, seat.channel_index});
}

void Channels::report_roster(std::uint8_t channel_index)
{
    auto& slot = slots_.at(channel_index);
    slot.roster_owed = false;
    link_.report(channel_roster(slot, channel_index));
}

std::uint32_t Channels::unused_token()
{
    auto token = link_.random_word();
    while (pending_joins_.holds(token))
        token = link_.random_word();
    return token;
}

} // namespace sc2::chat

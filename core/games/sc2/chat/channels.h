#pragma once

#include "core/games/sc2/chat/channel_slot.h"
#include "core/games/sc2/chat/joins.h"

namespace sc2::chat {

struct Link;
class People;

/// The channels that the user is in, except the party, and the pending joins.
class Channels {
public:
    /// By channel index, which is also the slot in events.
    using Slots = std::map<std::uint8_t, ChannelSlot>;

    Channels(Link& link, People& people) : link_(link), people_(people) {}

    Slots& slots() { return slots_; }
    Slots const& slots() const { return slots_; }
    ChannelSlot const* find(std::uint8_t channel_index) const;

    CoreResult<> join(ConversationKey);
    CoreResult<> leave(std::uint8_t channel_index);

    CoreResult<> on_join_answer(ChatJoin const&);
    /// Reports joins and leaves, and marks the roster as changed. Deletes the channel if the user was removed from it.
    void on_membership(ChatMembership const&);

    /// Starts the conversation with an empty roster, replacing whatever was on the seat's channel index.
    void enter(ConversationKey const&, Seat, std::optional<std::uint16_t> shard);

    void report_roster(std::uint8_t channel_index);

private:
    std::uint32_t unused_token();

    Link& link_;
    People& people_;
    Slots slots_;
    PendingJoins pending_joins_;
};

} // namespace sc2::chat

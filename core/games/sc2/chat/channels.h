#pragma once

#include "core/games/sc2/chat/channel_slot.h"
#include "core/games/sc2/chat/joins.h"

namespace sc2::chat {

struct Link;
class People;

/// The channels in which the user sits, the party apart, and the joins that are under way.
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
    /// Reports the comings and goings, and owes the roster. A channel that the user is put out of is gone.
    void on_membership(ChatMembership const&);

    /// Starts the conversation with an empty roster, whatever the seat's channel held before.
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

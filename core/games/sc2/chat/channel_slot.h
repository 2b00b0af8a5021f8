#pragma once

#include "core/games/sc2/chat/events.h"
#include "core/games/sc2/native/records/chat.h"

#include <map>

namespace sc2::chat {

struct Member : MemberEntry {
    /// Position in the order of joining.
    std::uint64_t order = 0;
    std::optional<PartyMemberStatus> party_status;
};

/// A channel or party that the user is in.
struct ChannelSlot {
    /// Absent until a join answer has identified the conversation.
    std::optional<ConversationKey> key;
    /// The user's own member handle.
    std::optional<std::uint32_t> local_member;
    /// By member handle.
    std::map<std::uint32_t, Member> members;
    std::uint64_t next_member_order = 0;
    /// Set once the member list that follows a join is complete.
    bool roster_complete = false;
    /// Members have joined or left since the roster was last reported.
    bool roster_owed = false;

    /// The member's entry. For an unknown member, only the handle is set.
    MemberEntry entry_of(std::uint32_t member_handle) const;
};

/// Returns joins and leaves as events of `channel_slot`. Until the first member list is complete, only the user's own
/// removal is an event.
std::vector<Sc2ChatEvent> apply_membership_changes(ChannelSlot&, ChatMembership const&, std::uint8_t channel_slot);

/// Whether the user has been removed from the channel. Call this after applying the changes.
bool removes_the_user(ChatMembership const& applied, ChannelSlot const&);

ChannelRoster channel_roster(ChannelSlot const&, std::uint8_t channel_slot);

} // namespace sc2::chat

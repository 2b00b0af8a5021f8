#pragma once

#include "core/games/sc2/chat/events.h"
#include "core/games/sc2/native/records/chat.h"

#include <map>

namespace sc2::chat {

struct Member : MemberEntry {
    /// The place in the order of joining.
    std::uint64_t order = 0;
    std::optional<PartyMemberStatus> party_status;
};

/// A channel or party in which the user sits.
struct ChannelSlot {
    /// Absent until a join has told which conversation this is.
    std::optional<ConversationKey> key;
    /// The user's own member handle.
    std::optional<std::uint32_t> local_member;
    /// By member handle.
    std::map<std::uint32_t, Member> members;
    std::uint64_t next_member_order = 0;
    /// The listing that follows a join has ended.
    bool roster_complete = false;
    /// Members have come or gone since the roster was last reported.
    bool roster_owed = false;

    /// The member, or nothing but the handle for somebody unknown.
    MemberEntry entry_of(std::uint32_t member_handle) const;
};

/// Gives the comings and goings as events of `channel_slot`, but while the first listing still arrives none
/// except the user's own removal.
std::vector<Sc2ChatEvent> apply_membership_changes(ChannelSlot&, ChatMembership const&, std::uint8_t channel_slot);

/// Asked after the changes have been applied.
bool puts_the_user_out(ChatMembership const& applied, ChannelSlot const&);

ChannelRoster channel_roster(ChannelSlot const&, std::uint8_t channel_slot);

} // namespace sc2::chat

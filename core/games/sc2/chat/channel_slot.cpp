#include "core/games/sc2/chat/channel_slot.h"

#include "core/safe_text.h"

#include <algorithm>

namespace sc2::chat {
namespace {

/// An existing member keeps their position in the join order.
Member& find_or_add(ChannelSlot& slot, std::uint32_t handle)
{
    auto const [place, is_new] = slot.members.try_emplace(handle);
    auto& member = place->second;
    if (is_new) {
        member.member_handle = handle;
        member.order = slot.next_member_order++;
    }
    return member;
}

/// If the change has no name, the member keeps the current one.
void take_name(MemberEntry& member, MembershipChange const& change)
{
    if (change.display_name)
        member.display_name = safe_optional_text(change.display_name);
    if (change.toon_name)
        member.person = WhisperTarget{WhisperTarget::ToonName{*change.toon_name}};
}

Sc2ChatEvent apply_join(ChannelSlot& slot, MembershipChange const& change, std::uint8_t channel_slot)
{
    MemberEntry entry{.presence_id = change.presence_id, .member_handle = change.member_handle};
    take_name(entry, change);
    auto& member = find_or_add(slot, change.member_handle);
    member = Member{entry, member.order, change.party_status};
    return MemberJoined{std::move(entry), channel_slot};
}

Sc2ChatEvent apply_leave(ChannelSlot& slot, MembershipChange const& change, std::uint8_t channel_slot)
{
    auto entry = slot.entry_of(change.member_handle);
    slot.members.erase(change.member_handle);
    if (slot.local_member == change.member_handle)
        return RemovedFromChannel{change.reason, channel_slot};
    return MemberLeft{std::move(entry), change.reason, channel_slot};
}

void apply_status(ChannelSlot& slot, MembershipChange const& change)
{
    auto& member = find_or_add(slot, change.member_handle);
    take_name(member, change);
    if (change.party_status)
        member.party_status = change.party_status;
}

} // namespace

MemberEntry ChannelSlot::entry_of(std::uint32_t member_handle) const
{
    if (auto const found = members.find(member_handle); found != members.end())
        return found->second;
    return {.member_handle = member_handle};
}

std::vector<Sc2ChatEvent> apply_membership_changes(ChannelSlot& slot, ChatMembership const& membership,
                                                   std::uint8_t channel_slot)
{
    std::vector<Sc2ChatEvent> events;
    for (auto const& change : membership.changes) {
        switch (change.kind) {
        case MembershipChangeKind::Join: events.push_back(apply_join(slot, change, channel_slot)); break;
        case MembershipChangeKind::Leave: events.push_back(apply_leave(slot, change, channel_slot)); break;
        case MembershipChangeKind::Status: apply_status(slot, change); break;
        }
    }
    if (!slot.roster_complete)
        std::erase_if(events, [](auto const& event) { return !std::holds_alternative<RemovedFromChannel>(event); });
    slot.roster_complete |= membership.end_of_initial;
    return events;
}

bool removes_the_user(ChatMembership const& applied, ChannelSlot const& slot)
{
    return std::ranges::any_of(applied.changes, [&slot](auto const& change) {
        return change.kind == MembershipChangeKind::Leave && change.member_handle == slot.local_member;
    });
}

ChannelRoster channel_roster(ChannelSlot const& slot, std::uint8_t channel_slot)
{
    std::vector<Member const*> in_order;
    in_order.reserve(slot.members.size());
    for (auto const& [handle, member] : slot.members)
        in_order.push_back(&member);
    std::ranges::sort(in_order, {}, &Member::order);

    ChannelRoster roster{.roster_complete = slot.roster_complete, .channel_slot = channel_slot};
    roster.members.reserve(in_order.size());
    for (auto const* member : in_order)
        roster.members.push_back(*member);
    return roster;
}

} // namespace sc2::chat

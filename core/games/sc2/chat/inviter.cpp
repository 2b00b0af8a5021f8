/*
 * Finds a name for the sender of an invitation, who is known only by a presence id. The sources
 * are tried in a fixed order and the first label found ends the search: channel members, party
 * members, friends, then a seat in the inviting party. An empty result means that no source had a
 * name.
 */
#include "core/games/sc2/chat/inviter.h"

#include "core/battle_tag.h"
#include "core/games/sc2/chat/names.h"
#include "core/safe_text.h"

namespace sc2::chat {
namespace {

using Label = std::optional<std::string>;

Label label_of(Member const& member)
{
    return member.display_name ? Label(member_display_name(member)) : std::nullopt;
}

Label label_of(FriendEntry const& entry)
{
    // The toon name is the last resort and the only one passed through `safe_text` here. Whichever
    // name is used loses its discriminator.
    auto name = entry.display_name ? entry.display_name : entry.full_name;
    if (!name && entry.toon_name)
        name = safe_text(entry.toon_name->name);
    return name ? Label(strip_discriminator(*name)) : std::nullopt;
}

Label among_members(ChannelSlot const& slot, std::uint32_t presence_id)
{
    for (auto const& [handle, member] : slot.members) {
        if (member.presence_id == presence_id && member.display_name)
            return label_of(member);
    }
    return std::nullopt;
}

Label among_friends(People const& people, std::uint32_t presence_id)
{
    // Ids are compared by identity, so two presence ids of one person match. An id without a known
    // identity stands for itself.
    auto const person = [&](std::uint32_t id) { return people.presence().identity_of(id).value_or(id); };
    for (auto const& [identity, entry] : people.friends()) {
        auto const friend_id = friend_presence_id(entry, people.presence());
        if (!friend_id || person(*friend_id) != person(presence_id))
            continue;
        if (auto label = label_of(entry))
            return label;
    }
    return std::nullopt;
}

Label first_seated_member(ChannelSlot const& party)
{
    for (auto const& [handle, member] : party.members) {
        // A member without a status counts as seated. The search ends at the first seated member,
        // even if that member has no name.
        if (member.party_status != PartyMemberStatus::Invited && handle != party.local_member)
            return label_of(member);
    }
    return std::nullopt;
}

} // namespace

Label inviter_label(ChatInvite const& invitation, Channels const& channels, Party const& party, People const& people)
{
    auto const inviter = invitation.inviter_presence;
    for (auto const& [index, slot] : channels.slots()) {
        if (auto label = among_members(slot, inviter))
            return label;
    }
    if (auto label = party.channel() ? among_members(*party.channel(), inviter) : std::nullopt)
        return label;
    if (auto label = among_friends(people, inviter))
        return label;
    return party.is_on(invitation.channel_index) ? first_seated_member(*party.channel()) : std::nullopt;
}

} // namespace sc2::chat

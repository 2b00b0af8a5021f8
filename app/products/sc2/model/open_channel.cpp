/*
 * Keeps an open conversation's join and leave entries up to date with its member list. Those
 * entries hold copies of members, which fill_in_details completes from `members` for as long as
 * `details_pending` is set.
 */
#include "app/products/sc2/model/open_channel.h"

#include <unordered_map>

namespace app {
namespace {

void take_missing_details(ChannelMember& copy, ChannelMember const& member)
{
    if (!copy.portrait)
        copy.portrait = member.portrait;
    // The name contains the clan prefix, so it has to change together with the tag.
    if (!copy.clan_tag && member.clan_tag) {
        copy.clan_tag = member.clan_tag;
        copy.name = member.name;
    }
}

} // namespace

// The title is made from `key`, which is declared and so initialized before it; `conversation` has
// been moved from by then.
OpenChannel::OpenChannel(ConversationKey conversation) : key(std::move(conversation)), title(key.fallback_title()) {}

void OpenChannel::fill_in_details()
{
    // Clears the flag first; the loop below sets it again if someone still lacks details.
    if (!std::exchange(details_pending, false))
        return;
    // Points into `members`, which must not change while the map is in use.
    std::unordered_map<std::uint32_t, ChannelMember const*> by_id;
    for (auto const& member : members)
        by_id.emplace(member.member_id, &member);

    auto const fill_in = [&](std::vector<ChannelMember>& copies) {
        for (auto& copy : copies) {
            auto const found = lacks_details(copy) ? by_id.find(copy.member_id) : by_id.end();
            if (found != by_id.end() && is_same_person(copy, *found->second))
                take_missing_details(copy, *found->second);
            details_pending |= lacks_details(copy);
        }
    };
    for (auto& each : transcript.entries) {
        if (auto* const membership = each.as<TranscriptEntry::Membership>())
            fill_in(membership->members);
        if (auto* const digest = each.as<TranscriptEntry::Digest>()) {
            fill_in(digest->joined);
            fill_in(digest->left);
        }
    }
}

void OpenChannel::detach()
{
    // joined() tests this slot, so the reset is what marks the channel as not joined.
    channel_slot.reset();
    own_member_id.reset();
    shard.reset();
    roster_synced = false;
}

} // namespace app

/*
 * Collects what the service reports about channels and groups, in pieces that arrive separately.
 * Shards are stored by channel and member counts by shard, so member_count can join the two
 * whichever came first.
 */
#include "app/products/sc2/model/channel_directory.h"

namespace app {

void ChannelDirectory::apply(sc2::chat::PublicChannelCatalog const& catalog)
{
    // A catalog replaces the previous one, so channels that it no longer lists disappear.
    public_channels.clear();
    for (auto const& entry : catalog.entries)
        public_channels[entry.id] = entry.name;
}

void ChannelDirectory::apply(sc2::chat::ConferenceDirectory const& page)
{
    // Pages add to each other. The set keeps a shard that is reported twice from being counted
    // twice.
    for (auto const& entry : page.entries)
        conferences[entry.channel_name_id].insert(entry.conference_id);
    directory_complete |= page.is_last;
}

void ChannelDirectory::apply(sc2::chat::ConferenceMemberCounts const& page)
{
    for (auto const& entry : page.entries)
        conference_members[entry.conference_id] = entry.members;
}

std::optional<std::uint64_t> ChannelDirectory::member_count(std::uint16_t channel_id) const
{
    auto const shards = conferences.find(channel_id);
    if (shards == conferences.end())
        return std::nullopt;
    // Shards without a reported count add nothing: with 30 members on one shard and no count for
    // the other, the result is 30. A listed channel without any counts gives 0, not none.
    std::uint64_t total = 0;
    for (auto const shard : shards->second)
        if (auto const count = conference_members.find(shard); count != conference_members.end())
            total += count->second;
    return total;
}

void GroupDirectory::apply(sc2::chat::ClubDetails const& details)
{
    auto& record = records[details.club_id];
    // Details may be partial, so a missing name or count keeps its old value, while the other
    // fields are overwritten.
    record = {.name = details.name ? details.name : record.name,
              .member_count = details.member_count ? details.member_count : record.member_count,
              .online_count = details.online ? details.online : record.online_count,
              .is_private = details.is_private,
              .type = details.kind,
              .category = details.category};
    if (details.from_membership_list)
        own.insert(details.club_id);
}

std::optional<std::string> GroupDirectory::name_of(std::uint32_t group_id) const
{
    // None means either an unknown group or a known one whose name hasn't arrived.
    auto const found = records.find(group_id);
    return found != records.end() ? found->second.name : std::nullopt;
}

} // namespace app

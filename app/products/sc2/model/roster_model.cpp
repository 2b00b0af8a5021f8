#include "app/products/sc2/model/roster_model.h"

#include "app/products/sc2/model/open_channel.h"
#include "app/state/social_model.h"
#include "system/unicode.h"
#include "ui/patterns/people.h"

#include <algorithm>

namespace app {
namespace {

std::vector<ChannelMember> ranked_matches(OpenChannel const& channel, RelationContext const& relations)
{
    auto const query = ui::filter_query(channel.roster.filter);
    std::vector<ChannelMember> rows;
    for (auto const& member : channel.members) {
        if (!ui::matches_filter(member.name, query))
            continue;
        auto& row = rows.emplace_back(member);
        row.same_clan = relations.shares_clan_tag(member);
        row.relation_rank = relations.rank_of(member);
        row.group = channel.is_party() ? RosterGroup::Party : relations.group_of(member);
    }
    return rows;
}

/// By group, with those who are away at the end of theirs, and then by name.
std::vector<ChannelMember> in_order(std::vector<ChannelMember> rows)
{
    std::vector<std::tuple<RosterGroup, bool, std::string, std::size_t>> keys;
    for (auto const& row : rows)
        keys.emplace_back(row.group, row.presence == PresenceStatus::Away, name_key(row.name), keys.size());
    std::ranges::sort(keys);

    std::vector<ChannelMember> sorted;
    for (auto const& key : keys)
        sorted.push_back(std::move(rows[std::get<std::size_t>(key)]));
    return sorted;
}

} // namespace

std::string name_key(std::string_view display_name)
{
    constexpr std::string_view prefix_end = "> ";
    auto const found = display_name.find(prefix_end);
    return unicode::to_lower(found == display_name.npos ? display_name
                                                        : display_name.substr(found + prefix_end.size()));
}

void PeopleSet::add(ChannelMember const& member)
{
    if (member.presence_id)
        presence_ids.insert(*member.presence_id);
    name_keys.insert(name_key(member.name));
}

bool PeopleSet::contains_person(ChannelMember const& member) const
{
    return member.presence_id ? presence_ids.contains(*member.presence_id) : name_keys.contains(name_key(member.name));
}

RelationContext RelationContext::collect(std::span<OpenChannel const> channels, std::span<SocialEntry const> friends)
{
    RelationContext relations;
    for (auto const& channel : channels) {
        if (auto const* self = channel.own_member()) {
            relations.own.add(*self);
            if (self->clan_tag)
                relations.own_clan_tags.insert(unicode::to_lower(*self->clan_tag));
        }
        if (channel.is_party())
            for (auto const& member : channel.members)
                relations.party.add(member);
    }
    for (auto const& entry : friends)
        relations.friend_name_keys.insert(name_key(entry.name));
    return relations;
}

bool RelationContext::shares_clan_tag(ChannelMember const& member) const
{
    return member.clan_tag && own_clan_tags.contains(unicode::to_lower(*member.clan_tag));
}

bool RelationContext::is_friend(ChannelMember const& member) const
{
    return friend_name_keys.contains(name_key(member.name));
}

RelationRank RelationContext::rank_of(ChannelMember const& member) const
{
    if (shares_clan_tag(member) && !own.contains_person(member))
        return RelationRank::Clanmate;
    return party.contains_person(member) ? RelationRank::PartyMember : RelationRank::Other;
}

RosterGroup RelationContext::group_of(ChannelMember const& member) const
{
    if (shares_clan_tag(member))
        return RosterGroup::Clan;
    if (party.contains_person(member))
        return RosterGroup::Party;
    return is_friend(member) ? RosterGroup::Friends : RosterGroup::Everyone;
}

std::vector<RosterListItem> build_roster_sections(OpenChannel const& channel, RelationContext const& relations)
{
    auto rows = ranked_matches(channel, relations);
    if (!channel.is_party())
        rows = in_order(std::move(rows));
    bool const with_headers = !rows.empty() && rows.front().group != rows.back().group;

    std::vector<RosterListItem> items;
    std::optional<RosterGroup> section;
    for (auto& row : rows) {
        if (with_headers && std::exchange(section, row.group) != row.group) {
            auto const count = std::ranges::count(rows, row.group, &ChannelMember::group);
            items.emplace_back(RosterHeading{static_cast<std::size_t>(count), static_cast<std::uint8_t>(row.group)});
        }
        items.emplace_back(std::move(row));
    }
    return items;
}

} // namespace app

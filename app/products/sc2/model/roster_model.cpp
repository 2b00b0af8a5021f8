/*
 * Builds the rows of a roster from a channel's members and the user's relations.
 * RelationContext::collect gathers the user's identities, clan tags, party and friends from all
 * open channels and the friend list. build_roster_sections then filters the members, marks copies
 * of them with those relations, sorts them and inserts headings. People are matched by their
 * WhisperTarget, since names are not unique; someone without one counts as neither friend nor
 * party member.
 */
#include "app/products/sc2/model/roster_model.h"

#include "app/products/sc2/model/open_channel.h"
#include "app/state/social_model.h"
#include "core/battle_tag.h"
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
        // The filter sees the name as the channel has it, before a number may be added below.
        if (!ui::matches_filter(member.name, query))
            continue;
        auto& row = rows.emplace_back(member);
        row.same_clan = relations.shares_clan_tag(member);
        row.relation_rank = relations.rank_of(member);
        // Everyone in a party gets the same group, so a party's roster has no headings.
        row.group = channel.is_party() ? RosterGroup::Party : relations.group_of(member);
        relations.distinguish_from_friends(row);
    }
    return rows;
}

/// Sorts by group and then by name. Members who are away come last in their group.
std::vector<ChannelMember> in_order(std::vector<ChannelMember> rows)
{
    // Tuples compare from left to right: the order of the RosterGroup values decides first, then
    // false (not away) before true. The index comes last, so members with equal names keep their
    // order.
    std::vector<std::tuple<RosterGroup, bool, std::string, std::size_t>> keys;
    for (auto const& row : rows)
        keys.emplace_back(row.group, row.presence == PresenceStatus::Away, name_key(row.name), keys.size());
    std::ranges::sort(keys);

    std::vector<ChannelMember> sorted;
    // Each index occurs once, so no row is moved from twice.
    for (auto const& key : keys)
        sorted.push_back(std::move(rows[std::get<std::size_t>(key)]));
    return sorted;
}

void add(People& people, ChannelMember const& member)
{
    if (member.person)
        people.insert(*member.person);
}

bool holds(People const& people, ChannelMember const& member)
{
    return member.person && people.contains(*member.person);
}

} // namespace

// The name starts after the first "> ": in "<OWLS> Ilka" that is at 5, so the key is "ilka", from
// position 7. A name without "> " is used whole.
std::string name_key(std::string_view display_name)
{
    constexpr std::string_view prefix_end = "> ";
    auto const found = display_name.find(prefix_end);
    return unicode::to_lower(found == display_name.npos ? display_name
                                                        : display_name.substr(found + prefix_end.size()));
}

RelationContext RelationContext::collect(std::span<OpenChannel const> channels, std::span<SocialEntry const> friends)
{
    RelationContext relations;
    for (auto const& channel : channels) {
        // The user's own entry can differ from channel to channel, so all of them are collected. A
        // channel where it isn't known adds nothing here.
        if (auto const* self = channel.own_member()) {
            add(relations.own, *self);
            if (self->clan_tag)
                relations.own_clan_tags.insert(unicode::to_lower(*self->clan_tag));
        }
        // This includes the user, if their person is known.
        if (channel.is_party())
            for (auto const& member : channel.members)
                add(relations.party, member);
    }
    for (auto const& entry : friends) {
        relations.friends.insert(entry.target);
        relations.friend_name_keys.insert(name_key(strip_discriminator(entry.full_name)));
    }
    return relations;
}

bool RelationContext::shares_clan_tag(ChannelMember const& member) const
{
    return member.clan_tag && own_clan_tags.contains(unicode::to_lower(*member.clan_tag));
}

bool RelationContext::is_friend(ChannelMember const& member) const
{
    return holds(friends, member);
}

RelationRank RelationContext::rank_of(ChannelMember const& member) const
{
    // The user shares their own clan tag and must not be ranked as their own clanmate.
    if (shares_clan_tag(member) && !holds(own, member))
        return RelationRank::Clanmate;
    return holds(party, member) ? RelationRank::PartyMember : RelationRank::Other;
}

RosterGroup RelationContext::group_of(ChannelMember const& member) const
{
    // The first match decides, so a friend in the user's clan is listed under Clan. Unlike in
    // rank_of, the user is included.
    if (shares_clan_tag(member))
        return RosterGroup::Clan;
    if (holds(party, member))
        return RosterGroup::Party;
    return is_friend(member) ? RosterGroup::Friends : RosterGroup::Everyone;
}

void RelationContext::distinguish_from_friends(ChannelMember& member) const
{
    auto const bare = bare_name(member);
    // A full name that is no longer than the bare one is empty or adds no number. Friends
    // themselves keep the plain name.
    if (member.full_name.size() <= bare.size() || is_friend(member) ||
        !friend_name_keys.contains(unicode::to_lower(bare)))
        return;
    // Replaces just the end of the name, so the clan prefix stays. With a friend "Ilka#12", the
    // member "<OWLS> Ilka" with full name "Ilka#77" becomes "<OWLS> Ilka#77".
    member.name.replace(member.name.size() - bare.size(), bare.size(), member.full_name);
}

std::vector<RosterListItem> build_roster_sections(OpenChannel const& channel, RelationContext const& relations)
{
    auto rows = ranked_matches(channel, relations);
    // A party keeps the order in which its members joined.
    if (!channel.is_party())
        rows = in_order(std::move(rows));
    // The rows are sorted by group, so the first and last differ exactly when there are several
    // groups.
    bool const with_headers = !rows.empty() && rows.front().group != rows.back().group;

    std::vector<RosterListItem> items;
    std::optional<RosterGroup> section;
    for (auto& row : rows) {
        // `section` starts empty, so the first row gets a heading too. Two clan members and three
        // others give 2 headings and 5 rows, 7 items in all.
        if (with_headers && std::exchange(section, row.group) != row.group) {
            // Counted before any row of this group is moved into `items`.
            auto const count = std::ranges::count(rows, row.group, &ChannelMember::group);
            items.emplace_back(RosterHeading{static_cast<std::size_t>(count), static_cast<std::uint8_t>(row.group)});
        }
        items.emplace_back(std::move(row));
    }
    return items;
}

} // namespace app

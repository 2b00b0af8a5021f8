/*
 * Builds the rows that the popup offers for a "/join". Candidates come from the user's groups, the
 * groups found by a search and the public channel directory, minus those that already have a tab.
 * They are then filtered by the typed name, sorted and cut to the popup's limit. A typed name that
 * no candidate stands for becomes the direct key, which the popup shows as an extra row.
 */
#include "app/products/sc2/composer/channels.h"

#include "system/unicode.h"
#include "ui/patterns/people.h"

#include <algorithm>

namespace app::composer {
namespace {

using Source = ChannelCandidateSource;

constexpr std::size_t max_found_groups = 5;

struct GroupKind {
    std::string_view label, icon;
};

constexpr GroupKind clan{"Clan", "images/groups/clan.png"};

/// The categories of groups, starting with number 1.
constexpr GroupKind categories[] = {
    {"Community", "images/groups/community.png"},
    {"Barcraft", "images/groups/barcraft.png"},
    {"Esports team", "images/groups/esports-teams.png"},
    {"Coaching", "images/groups/coaching.png"},
    {"Company", "images/groups/company.png"},
    {"Region", "images/groups/region.png"},
    {"School", "images/groups/school.png"},
    {"Broadcaster", "images/groups/shoutcast.png"},
    {"Other", "images/groups/other.png"},
    {"Esports league", "images/groups/esports-leagues.png"},
    {"Arcade", "images/groups/arcade.png"},
    {"Internet cafe", "images/groups/igr.png"},
};
constexpr GroupKind community = categories[0];

// The clan type is tested first, so a clan's category is ignored. Categories count from 1:
// category 2 gives "Barcraft", while 0 and 13 give nothing.
std::optional<GroupKind> kind_of(GroupRecord const& group)
{
    if (group.type == GroupRecord::clan_type)
        return clan;
    if (group.category >= 1 && group.category <= std::size(categories))
        return categories[group.category - 1];
    return std::nullopt;
}

// Yields nothing for a group whose details have not arrived. An own group of no known kind is
// dropped too, but a found one is kept and presented as a community.
std::optional<ChannelCandidate> group_candidate(Sc2UiState const& ui, std::uint32_t id, Source source)
{
    auto const found = ui.groups.records.find(id);
    if (found == ui.groups.records.end())
        return std::nullopt;
    auto const& group = found->second;
    if (!kind_of(group) && source == Source::OwnGroup)
        return std::nullopt;

    auto const kind = kind_of(group).value_or(community);
    ConversationKey const key = ConversationKey::Club{id};
    return ChannelCandidate{.key = key,
                            .name = ui.title_of(key),
                            .source = source,
                            .member_count = group.online_count ? group.online_count : group.member_count,
                            .label = source == Source::FoundGroup && group.is_private ? "Private" : kind.label,
                            .icon = kind.icon};
}

std::vector<ChannelCandidate> all_candidates(Sc2UiState const& ui, bool searching)
{
    std::vector<ChannelCandidate> candidates;
    auto const offer = [&](std::optional<ChannelCandidate> candidate) {
        // Checked here for all three sources, so no source can offer a channel that already has a
        // tab.
        if (candidate && std::ranges::count(ui.tabs.open, candidate->key, &OpenChannel::key) == 0)
            candidates.push_back(std::move(*candidate));
    };

    for (auto const id : ui.groups.own)
        offer(group_candidate(ui, id, Source::OwnGroup));

    // Computed after the own groups are in, so found groups get up to five places of their own.
    // Without a query the limit equals the current size and none is added. Groups that `offer`
    // rejects use up no place.
    auto const limit = candidates.size() + (searching ? max_found_groups : 0);
    for (auto const id : ui.groups.found)
        if (candidates.size() < limit && !ui.groups.own.contains(id))
            offer(group_candidate(ui, id, Source::FoundGroup));

    // A missing count differs from a count of 0. Channels without a count are listed only until
    // the directory is complete.
    for (auto const& [id, name] : ui.directory.public_channels)
        if (auto const count = ui.directory.member_count(id); count || !ui.directory.directory_complete)
            offer(ChannelCandidate{ConversationKey::Public{id}, name, Source::PublicChannel, count});
    return candidates;
}

/// The sort key: by source, then by member count, largest first. Channels known to be empty come last.
auto sort_key(ChannelCandidate const& candidate)
{
    // False sorts before true, so a channel with an unknown count precedes one with 0 members. The
    // count is widened to a signed type before it is negated, because an unsigned value would wrap
    // around.
    return std::tuple(candidate.source, candidate.member_count == 0u,
                      -static_cast<std::int64_t>(candidate.member_count.value_or(0)),
                      unicode::to_lower(candidate.name));
}

} // namespace

ComposerPopupModel channel_completions(Sc2UiState const& ui, ComposerToken const& token)
{
    ComposerPopupModel model{token};
    auto const query = ui::filter_query(token.argument);
    auto candidates = all_candidates(ui, !query.empty());

    // Compares with the candidates before they are filtered and cut. Open tabs were left out of
    // them, so the name of an open tab also ends up here, with `is_open` set.
    if (!query.empty())
        if (auto key = ui.key_for_name(token.argument);
            std::ranges::count(candidates, key, &ChannelCandidate::key) == 0) {
            model.is_open = std::ranges::count(ui.tabs.open, key, &OpenChannel::key) > 0;
            model.direct_key = std::move(key);
        }

    // The service has already matched the found groups against this query, by rules of its own.
    std::erase_if(candidates, [&query](ChannelCandidate const& candidate) {
        return candidate.source != Source::FoundGroup && !ui::matches_filter(candidate.name, query);
    });
    std::ranges::stable_sort(candidates, {}, sort_key);
    candidates.resize(std::min(candidates.size(), ComposerPopupModel::max_entries));
    model.entries.assign(candidates.begin(), candidates.end());
    return model;
}

} // namespace app::composer

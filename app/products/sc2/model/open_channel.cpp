#include "app/products/sc2/model/open_channel.h"

#include <unordered_map>

namespace app {
namespace {

constexpr std::size_t max_entries = 2000;
constexpr std::ptrdiff_t entries_dropped_at_once = 500;

void take_missing_details(ChannelMember& copy, ChannelMember const& member)
{
    if (!copy.portrait)
        copy.portrait = member.portrait;
    if (!copy.clan_tag && member.clan_tag) {
        copy.clan_tag = member.clan_tag;
        copy.name = member.name;
    }
}

} // namespace

OpenChannel::OpenChannel(ConversationKey conversation, TabId id)
    : tab_id(id), key(std::move(conversation)), title(key.fallback_title())
{}

TranscriptEntry* OpenChannel::entry(EntryNumber number)
{
    bool const kept = number >= dropped_entries && number - dropped_entries < transcript.size();
    return kept ? &transcript[number - dropped_entries] : nullptr;
}

EntryNumber OpenChannel::append(TranscriptEntry newest)
{
    if (transcript.size() >= max_entries) {
        transcript.erase(transcript.begin(), transcript.begin() + entries_dropped_at_once);
        dropped_entries += entries_dropped_at_once;
    }
    transcript.push_back(std::move(newest));
    return dropped_entries + transcript.size() - 1;
}

void OpenChannel::fill_in_details()
{
    if (!std::exchange(details_pending, false))
        return;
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
    for (auto& each : transcript) {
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
    channel_slot.reset();
    own_member_id.reset();
    shard.reset();
    roster_synced = false;
}

} // namespace app

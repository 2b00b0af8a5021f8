#include "app/uplink/sc2_model.h"

#include <utility>

namespace app {

namespace chat = sc2::chat;

std::optional<LiveFeedEvent> LiveFeedModel::apply_chat_event(sc2::Sc2ChatEvent const& any_event, bool enabled)
{
    auto const apply = [&](auto const& event) -> Outcome {
        if constexpr (requires { this->follow(event); }) {
            if (auto outcome = follow(event); enabled)
                return outcome;
        } else if constexpr (requires(Slot slot) { this->project(slot, event); }) {
            if (auto const slot = slots_.find(event.channel_slot); enabled && slot != slots_.end())
                return project(slot->second, event);
        }
        return {};
    };
    return std::visit(apply, any_event);
}

std::optional<LiveFeedChannel> LiveFeedModel::forget_channel(std::uint8_t slot)
{
    auto const forgotten = slots_.extract(slot);
    return forgotten ? std::optional(channel_of(forgotten.mapped())) : std::nullopt;
}

std::vector<feed::Roster> LiveFeedModel::snapshot() const
{
    std::vector<feed::Roster> rosters;
    for (auto const& [number, slot] : slots_)
        if (slot.rostered)
            rosters.push_back(feed::Roster::of(channel_of(slot), slot.members));
    return rosters;
}

LiveFeedMember LiveFeedModel::Slot::member_of(chat::MemberEntry const& entry)
{
    auto const [order, is_new] = join_orders.try_emplace(entry.member_handle, next_join_order);
    next_join_order += is_new;
    return LiveFeedMember::from_channel_member(entry, entry.member_handle == local_member, order->second);
}

LiveFeedChannel LiveFeedModel::channel_of(Slot const& slot) const
{
    return LiveFeedChannel::for_key(slot.key, club_names_, public_channel_names_);
}

// Events that are tracked even while the link is off

LiveFeedModel::Outcome LiveFeedModel::follow(chat::PublicChannelCatalog const& catalog)
{
    public_channel_names_.clear();
    for (auto const& entry : catalog.entries)
        public_channel_names_[entry.id] = entry.name;
    return {};
}

LiveFeedModel::Outcome LiveFeedModel::follow(chat::ClubDetails const& club)
{
    if (!club.name)
        return {};
    club_names_[club.club_id] = *club.name;
    // `Joined` is published again, so that the page learns the name.
    for (auto const& [number, slot] : slots_)
        if (slot.key == sc2::ConversationKey(sc2::ConversationKey::Club{club.club_id}))
            return feed::Joined{channel_of(slot)};
    return {};
}

LiveFeedModel::Outcome LiveFeedModel::follow(chat::ChannelJoined const& joined)
{
    auto const& slot = slots_[joined.channel_slot] = Slot{joined.key, joined.local_member};
    return feed::Joined{channel_of(slot)};
}

LiveFeedModel::Outcome LiveFeedModel::follow(chat::RemovedFromChannel const& removal)
{
    if (auto channel = forget_channel(removal.channel_slot))
        return feed::Left{*std::move(channel)};
    return {};
}

// Events inside a channel

LiveFeedModel::Outcome LiveFeedModel::project(Slot& slot, chat::RosterUpdate const& update)
{
    if (!update.roster_complete)
        return {};
    MembersByHandle members;
    for (auto const& entry : update.members)
        members[entry.member_handle] = slot.member_of(entry);
    auto const before = std::exchange(slot.members, std::move(members));
    if (std::exchange(slot.rostered, true))
        return feed::RosterDelta::between(channel_of(slot), before, slot.members);
    return feed::Roster::of(channel_of(slot), slot.members);
}

LiveFeedModel::Outcome LiveFeedModel::project(Slot& slot, chat::MemberJoined const& joined)
{
    auto const& user = slot.members[joined.member.member_handle] = slot.member_of(joined.member);
    return feed::MemberJoined{channel_of(slot), user};
}

LiveFeedModel::Outcome LiveFeedModel::project(Slot& slot, chat::MemberLeft const& left)
{
    auto const known = slot.members.extract(left.member.member_handle);
    auto user = known ? std::move(known.mapped()) : slot.member_of(left.member);
    slot.join_orders.erase(user.handle);
    return feed::MemberLeft{channel_of(slot), std::move(user)};
}

LiveFeedModel::Outcome LiveFeedModel::project(Slot& slot, chat::Message const& message)
{
    return feed::Message{
        .channel = channel_of(slot),
        .sender = LiveFeedMember::from_channel_member(message.sender),
        .body = feed::capped_body(message.body),
    };
}

} // namespace app

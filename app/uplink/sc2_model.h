#pragma once

#include "app/uplink/events.h"
#include "core/games/sc2/chat/events.h"

namespace app {

/// Tracks the open StarCraft II channels, and turns chat events into events of the feed.
class LiveFeedModel {
public:
    explicit LiveFeedModel(ClubNames known) : club_names_(std::move(known)) {}

    /// While the link is off, tracks only names and open channels, and returns nothing.
    std::optional<LiveFeedEvent> apply_chat_event(sc2::Sc2ChatEvent const&, bool enabled);

    /// Returns the channel that the slot held, if any.
    std::optional<LiveFeedChannel> forget_channel(std::uint8_t slot);

    /// The rosters of all channels whose complete member list is known, ordered by slot.
    std::vector<feed::Roster> snapshot() const;

private:
    using Outcome = std::optional<LiveFeedEvent>;

    struct Slot {
        sc2::ConversationKey key;
        std::uint32_t local_member = 0;
        bool rostered = false;
        MembersByHandle members = {};
        std::map<std::uint32_t, std::uint64_t> join_orders = {};
        std::uint64_t next_join_order = 0;

        LiveFeedMember member_of(sc2::chat::MemberEntry const&);
    };

    LiveFeedChannel channel_of(Slot const&) const;

    Outcome follow(sc2::chat::PublicChannelCatalog const&);
    Outcome follow(sc2::chat::ClubDetails const&);
    Outcome follow(sc2::chat::ChannelJoined const&);
    Outcome follow(sc2::chat::RemovedFromChannel const&);

    Outcome project(Slot&, sc2::chat::RosterUpdate const&);
    Outcome project(Slot&, sc2::chat::MemberJoined const&);
    Outcome project(Slot&, sc2::chat::MemberLeft const&);
    Outcome project(Slot&, sc2::chat::Message const&);

    std::map<std::uint8_t, Slot> slots_;
    ClubNames club_names_;
    PublicChannelNames public_channel_names_;
};

} // namespace app

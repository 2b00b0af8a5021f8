#pragma once

#include "app/uplink/events.h"
#include "core/games/scr/records.h"
#include "core/games/wc3/records.h"

/// The sessions of Remastered and Warcraft III report whole member lists. These models remember what was published, and
/// turn differences into events.
namespace app {

using LiveFeedEvents = std::vector<LiveFeedEvent>;

struct ProjectedChannel {
    std::string key;
    MembersByHandle users = {};
    bool synced = false; ///< The current feed session has a complete roster of this channel.

    /// A complete roster if the feed session has none yet, or if members came or went; otherwise the members who
    /// changed, if any.
    std::optional<LiveFeedEvent> diff_roster(std::string const& shown_name, MembersByHandle);
};

/// A Remastered session is in one channel at a time.
class ScrFeedModel {
public:
    explicit ScrFeedModel(std::optional<std::string> own_battle_tag) : own_battle_tag_(std::move(own_battle_tag)) {}

    LiveFeedEvents project(scr::ScrChannelSnapshot const&);
    std::optional<LiveFeedEvent> project(scr::ScrChatMessage const&) const;
    void forget_syncs();

private:
    LiveFeedMember member_of(scr::ScrMember const&) const;

    std::optional<std::string> own_battle_tag_;
    std::uint32_t channel_id_ = 0;
    std::optional<ProjectedChannel> channel_;
};

class Wc3FeedModel {
public:
    LiveFeedEvents project(wc3::Wc3ChannelRoster const&);
    std::optional<LiveFeedEvent> project(wc3::Wc3Activity const&);
    void forget_syncs();

private:
    std::map<std::uint8_t, ProjectedChannel> channels_;
};

} // namespace app

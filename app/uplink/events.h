#pragma once

#include "core/games/sc2/chat/member_entry.h"
#include "core/games/sc2/conversation_key.h"

#include <map>
#include <optional>
#include <string>
#include <variant>
#include <vector>

/// The events that the Live link sends to its web service.
namespace app {

using ClubNames = std::map<std::uint32_t, std::string>;
using PublicChannelNames = std::map<std::uint16_t, std::string>;

struct LiveFeedChannel {
    std::string key;
    std::optional<std::string> name = {};

    static LiveFeedChannel for_key(sc2::ConversationKey const&, ClubNames const&, PublicChannelNames const&);
};

struct LiveFeedMember {
    std::uint32_t handle = 0;
    std::optional<std::string> name = {};
    std::optional<std::string> clan_tag = {};
    std::optional<std::string_view> presence = {}; ///< A static text, such as "away".
    std::optional<sc2::chat::PortraitRef> portrait = {};
    std::optional<bool> is_local = {};
    std::optional<std::uint64_t> joined_order = {};
    std::optional<std::string> avatar = {};
    std::optional<bool> is_operator = {};

    /// The sender of a message: only handle, name, clan tag and portrait.
    static LiveFeedMember from_channel_member(sc2::chat::MemberEntry const&);
    /// A member of a roster, who also has a presence, `is_local` and `joined_order`.
    static LiveFeedMember from_channel_member(sc2::chat::MemberEntry const&, bool is_local, std::uint64_t joined_order);

    bool operator==(LiveFeedMember const&) const = default;
};

using MembersByHandle = std::map<std::uint32_t, LiveFeedMember>;

namespace feed {

struct SessionStarted {};
/// Begins a sync run: the rosters of all open channels, followed by `SessionSynced`.
struct SyncStarted {};
struct SessionSynced {};

struct Joined {
    LiveFeedChannel channel;
};

struct Left {
    LiveFeedChannel channel;
};

struct Roster {
    LiveFeedChannel channel;
    bool complete = true;
    std::uint32_t count = 0;
    std::vector<LiveFeedMember> users;

    static Roster of(LiveFeedChannel, MembersByHandle const&);
};

struct MemberJoined {
    LiveFeedChannel channel;
    LiveFeedMember user;
};

struct MemberLeft {
    LiveFeedChannel channel;
    LiveFeedMember user;
};

struct RosterDelta {
    LiveFeedChannel channel;
    std::vector<LiveFeedMember> users;

    /// The members who are new or have changed; nothing if there are none.
    static std::optional<RosterDelta> between(LiveFeedChannel, MembersByHandle const& before,
                                              MembersByHandle const& after);
};

struct Message {
    LiveFeedChannel channel;
    std::optional<std::string_view> subkind = {};
    std::optional<LiveFeedMember> sender = {};
    std::string body;
};

/// A system message, such as a broadcast.
struct Notice {
    LiveFeedChannel channel;
    std::string_view subkind;
    std::string body;
};

/// `count` events before this one were lost.
struct Dropped {
    std::uint64_t count = 0;
};

struct Heartbeat {};
struct SessionEnded {};

/// The text of a message, cut to the length that the feed allows.
std::string capped_body(std::string_view);

} // namespace feed

using LiveFeedEvent = std::variant<feed::SessionStarted, feed::SyncStarted, feed::SessionSynced, feed::Joined,
                                   feed::Left, feed::Roster, feed::MemberJoined, feed::MemberLeft, feed::RosterDelta,
                                   feed::Message, feed::Notice, feed::Dropped, feed::Heartbeat, feed::SessionEnded>;

/// The length of the event's list of users. Such a list can take as much memory as thousands of other events.
std::size_t listed_users(LiveFeedEvent const&);

struct StampedLiveFeedEvent {
    std::uint64_t seq = 0; ///< Counts from 1. A lost event leaves a gap.
    std::uint64_t ts = 0;  ///< Milliseconds since 1970.
    LiveFeedEvent event;

    template <class Kind>
    bool is() const
    {
        return std::holds_alternative<Kind>(event);
    }
};

struct SessionHeader {
    std::string id;
    std::string_view product;
    std::string_view client_version;
    std::uint64_t started_at = 0; ///< Milliseconds since 1970.
};

struct SessionEvent {
    std::string session_id;
    StampedLiveFeedEvent stamped;
};

/// What the recorders send to the uplink's thread. A session's header comes before its events.
using LiveFeedEnvelope = std::variant<SessionHeader, SessionEvent>;

} // namespace app

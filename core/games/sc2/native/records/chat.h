#pragma once
#include "core/games/sc2/toon.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace sc2 {

/// An invitation into a channel.
struct ChatInvite {
    std::uint8_t channel_type = 0;
    std::uint8_t channel_index = 0;
    std::uint32_t inviter_presence = 0;

    bool operator==(ChatInvite const&) const = default;
};

/// The answer to a join. A refusal has a `reason`, and optionally a `channel_type` and a `token`.
struct ChatJoin {
    bool success = false;
    std::optional<std::uint8_t> channel_index;
    std::optional<std::uint32_t> member_handle;
    std::optional<std::uint8_t> channel_type;
    /// Only set for a public channel.
    std::optional<std::uint16_t> channel_name_id;
    std::optional<std::uint16_t> channel_shard_index;
    std::optional<std::uint16_t> reason;
    std::optional<std::uint32_t> token;

    bool operator==(ChatJoin const&) const = default;
};

enum class MembershipChangeKind { Join, Leave, Status };
enum class PartyMemberStatus { Invalid, Online, Offline, Invited };

/// One member joins, leaves or changes status.
struct MembershipChange {
    MembershipChangeKind kind = MembershipChangeKind::Join;
    std::uint32_t member_handle = 0;
    /// Only in a join.
    std::optional<std::uint32_t> presence_id;
    /// The `name` of `toon_name`.
    std::optional<std::string> display_name;
    std::optional<ToonFullName> toon_name;
    std::optional<PartyMemberStatus> party_status;
    /// Only in a leave.
    std::optional<std::uint16_t> reason;

    bool operator==(MembershipChange const&) const = default;
};

/// From 1 to 64 changes among the members of one channel.
struct ChatMembership {
    std::uint8_t channel_index = 0;
    /// Set in the last record of the member list that follows a join.
    bool end_of_initial = false;
    std::vector<MembershipChange> changes;

    bool operator==(ChatMembership const&) const = default;
};

/// A chat line in a channel.
struct ChatMessage {
    std::uint8_t channel_index = 0;
    std::uint32_t member_handle = 0;
    std::string body;

    bool operator==(ChatMessage const&) const = default;
};

/// A whisper from `peer`.
struct ChatWhisper {
    ToonFullName peer;
    std::string body;

    bool operator==(ChatWhisper const&) const = default;
};

/// The service's copy of a whisper that the user sent to `whisper.peer`.
struct ChatWhisperEcho {
    ChatWhisper whisper;

    bool operator==(ChatWhisperEcho const&) const = default;
};

struct ChannelDescriptor {
    std::uint8_t kind = 0;
    std::uint16_t index = 0;
    std::uint16_t identifier = 0;

    bool operator==(ChannelDescriptor const&) const = default;
};

/// The channels the account is in.
struct ChannelList {
    std::vector<ChannelDescriptor> entries;

    bool operator==(ChannelList const&) const = default;
};

} // namespace sc2

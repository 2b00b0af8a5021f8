#pragma once

#include "core/conversation_id.h"
#include "core/games/sc2/chat/member_entry.h"
#include "core/games/sc2/conversation_key.h"
#include "core/games/sc2/native/records/conference.h"
#include "core/whisper_target.h"

#include <variant>
#include <vector>

namespace sc2::chat {

/// The party's slot in events and requests, whatever channel index the service gave the party.
constexpr std::uint8_t party_slot = 255;

/// The reason of a `RemovedFromChannel` that means a ban.
constexpr std::uint16_t banned_reason = 315;

struct PublicChannelEntry {
    std::string name;
    std::uint16_t id = 0;

    bool operator==(PublicChannelEntry const&) const = default;
};

/// The public channels that the user may join, by ascending id.
struct PublicChannelCatalog {
    std::vector<PublicChannelEntry> entries;

    bool operator==(PublicChannelCatalog const&) const = default;
};

/// A page of the directory of the public channels' shards.
struct ConferenceDirectory {
    std::vector<ConferenceDescription> entries;
    bool is_last = false;

    bool operator==(ConferenceDirectory const&) const = default;
};

/// A page of the member counts of the public channels' shards.
struct ConferenceMemberCounts {
    std::vector<ConferenceMemberCount> entries;
    bool is_last = false;

    bool operator==(ConferenceMemberCounts const&) const = default;
};

struct ChannelJoined {
    ConversationKey key;
    std::optional<std::uint16_t> shard;
    /// The user's member handle in this channel.
    std::uint32_t local_member = 0;
    std::uint8_t channel_slot = 0;

    bool operator==(ChannelJoined const&) const = default;
};

struct JoinFailed {
    /// Absent if the refusal doesn't match any pending join.
    std::optional<ConversationKey> key;
    /// A Battle.net error code. Absent if the request was never sent, or if the service gave no code.
    std::optional<std::uint16_t> reason;

    bool operator==(JoinFailed const&) const = default;
};

/// All members of one conversation, in the order in which they joined.
struct ChannelRoster {
    std::vector<MemberEntry> members;
    /// False while the member list that follows a join is still arriving.
    bool roster_complete = false;
    std::uint8_t channel_slot = 0;

    bool operator==(ChannelRoster const&) const = default;
};

/// Replaces the previous roster of its slot.
using RosterUpdate = ChannelRoster;

struct MemberJoined {
    MemberEntry member;
    std::uint8_t channel_slot = 0;

    bool operator==(MemberJoined const&) const = default;
};

struct MemberLeft {
    MemberEntry member;
    std::optional<std::uint16_t> reason;
    std::uint8_t channel_slot = 0;

    bool operator==(MemberLeft const&) const = default;
};

/// The service has removed the user from a channel.
struct RemovedFromChannel {
    std::optional<std::uint16_t> reason;
    std::uint8_t channel_slot = 0;

    bool operator==(RemovedFromChannel const&) const = default;
};

/// A chat line in a channel, from the user or from another member.
struct Message {
    std::string body;
    /// Only `member_handle` is set if the sender isn't in the roster.
    MemberEntry sender;
    std::uint8_t channel_slot = 0;

    bool operator==(Message const&) const = default;
};

struct Whisper {
    /// The other person of the whisper, identified unambiguously.
    struct Correspondent {
        /// The friend's name in the friends list, or else the character's name with its number.
        std::string name;
        WhisperTarget target;

        bool operator==(Correspondent const&) const = default;
    };

    std::string peer;
    std::string body;
    bool outgoing = false;
    /// Absent if only the name in `peer` is known.
    std::optional<Correspondent> correspondent;
    /// The conversation in which the user sent the whisper. Zero unless this session sent it.
    ConversationId conversation = 0;

    bool operator==(Whisper const&) const = default;
};

struct FriendSnapshotEntry {
    std::string name;
    std::optional<std::string> full_name;
    std::optional<std::string> note;
    std::optional<PortraitRef> portrait;
    PresenceKind presence = PresenceKind::Offline;
    /// The friend's account or character, which stays the same as long as they are a friend.
    WhisperTarget target;
    /// The friend's character, once it is known.
    std::optional<ToonFullName> toon_name;

    bool operator==(FriendSnapshotEntry const&) const = default;
};

/// The whole friends list, ordered by name without regard to case.
struct FriendsSnapshot {
    std::vector<FriendSnapshotEntry> friends;

    bool operator==(FriendsSnapshot const&) const = default;
};

struct BlockedAccount {
    std::string name;
    std::optional<std::string> full_name;
    std::uint32_t account_id = 0;

    bool operator==(BlockedAccount const&) const = default;
};

/// All blocked accounts, ordered by name without regard to case.
struct BlockList {
    std::vector<BlockedAccount> entries;

    bool operator==(BlockList const&) const = default;
};

/// The service and command of an inbound record. A command response has no service.
struct InboundRoute {
    std::optional<std::uint8_t> service_slot;
    std::uint8_t command_id = 0;

    auto operator<=>(InboundRoute const&) const = default;
};

/// A record arrived that caused no other event.
struct NoChange {
    InboundRoute route;

    bool operator==(NoChange const&) const = default;
};

/// A whisper wasn't delivered, because its addressee couldn't be found or the service refused it.
struct WhisperFailed {
    std::string target;
    std::string error;
    std::string body;
    ConversationId conversation = 0;

    bool operator==(WhisperFailed const&) const = default;
};

/// The service refused a chat line or a whisper without saying which one.
struct WordsRefused {
    std::string text;

    bool operator==(WordsRefused const&) const = default;
};

struct ClubInvitation {
    std::uint32_t club_id = 0;

    bool operator==(ClubInvitation const&) const = default;
};

struct PartyInvitation {
    std::optional<std::string> inviter;
    /// The channel index that the answer must contain; never `party_slot`.
    std::uint8_t channel_index = 0;
    /// Identifies the party, because the service reuses channel indices.
    std::uint64_t party = 0;

    bool operator==(PartyInvitation const&) const = default;
};

/// One club, which users call a group.
struct ClubDetails {
    std::uint32_t club_id = 0;
    std::optional<std::string> name;
    std::uint8_t kind = 0;
    std::uint8_t category = 0;
    bool is_private = false;
    std::optional<std::uint32_t> member_count;
    std::optional<std::uint32_t> online;
    /// The user belongs to this club.
    bool from_membership_list = false;

    bool operator==(ClubDetails const&) const = default;
};

/// The clubs that the last search found. `ClubDetails` events follow.
struct ClubSearchResults {
    std::vector<std::uint32_t> club_ids;

    bool operator==(ClubSearchResults const&) const = default;
};

/// Everything that the chat session reports.
using Sc2ChatEvent = std::variant<PublicChannelCatalog, ConferenceDirectory, ConferenceMemberCounts, ChannelJoined,
                                  JoinFailed, RosterUpdate, MemberJoined, MemberLeft, RemovedFromChannel, Message,
                                  Whisper, FriendsSnapshot, BlockList, NoChange, WhisperFailed, WordsRefused,
                                  ClubInvitation, PartyInvitation, ClubDetails, ClubSearchResults>;

} // namespace sc2::chat

namespace sc2 {
using chat::Sc2ChatEvent;
}

#pragma once

#include "core/conversation_id.h"
#include "core/games/sc2/chat/member_entry.h"
#include "core/games/sc2/conversation_key.h"
#include "core/games/sc2/native/records/conference.h"
#include "core/whisper_target.h"

#include <variant>
#include <vector>

namespace sc2::chat {

/// The slot of the party in events and requests, whichever channel index the service gave it.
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

/// A page of the shards' occupancy.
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
    /// Absent when the refusal answers none of our joins.
    std::optional<ConversationKey> key;
    /// A Battle.net error code. Absent when the join could not even be asked for.
    std::optional<std::uint16_t> reason;

    bool operator==(JoinFailed const&) const = default;
};

/// All members of one conversation, in the order in which they joined.
struct ChannelRoster {
    std::vector<MemberEntry> members;
    /// False while the listing that follows a join is still arriving.
    bool roster_complete = false;
    std::uint8_t channel_slot = 0;

    bool operator==(ChannelRoster const&) const = default;
};

/// Replaces the roster of its slot.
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

/// The service has put the user out of a channel.
struct RemovedFromChannel {
    std::optional<std::uint16_t> reason;
    std::uint8_t channel_slot = 0;

    bool operator==(RemovedFromChannel const&) const = default;
};

/// A line in a channel, the user's own too.
struct Message {
    std::string body;
    /// Has nothing but its handle when the speaker isn't in the roster.
    MemberEntry sender;
    std::uint8_t channel_slot = 0;

    bool operator==(Message const&) const = default;
};

struct Whisper {
    /// The other side, told from everybody else of that name.
    struct Correspondent {
        /// As the friends list names them, or else the character's name with its number.
        std::string name;
        WhisperTarget target;

        bool operator==(Correspondent const&) const = default;
    };

    std::string peer;
    std::string body;
    bool outgoing = false;
    /// Absent only while it isn't known who was behind the name that the user addressed.
    std::optional<Correspondent> correspondent;
    /// Of a whisper that this session has sent.
    ConversationId conversation = 0;

    bool operator==(Whisper const&) const = default;
};

struct FriendSnapshotEntry {
    std::string name;
    std::optional<std::string> full_name;
    std::optional<std::string> note;
    std::optional<PortraitRef> portrait;
    PresenceKind presence = PresenceKind::Offline;
    /// The account or the character, and so the same as long as they are a friend.
    WhisperTarget target;
    /// The character that they play, once it is known.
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

/// The road by which a record came. The answer to a command has no service.
struct InboundRoute {
    std::optional<std::uint8_t> service_slot;
    std::uint8_t command_id = 0;

    auto operator<=>(InboundRoute const&) const = default;
};

/// A record arrived that has nothing to show.
struct NoChange {
    InboundRoute route;

    bool operator==(NoChange const&) const = default;
};

/// A whisper that waited for its addressee has been given up.
struct WhisperFailed {
    std::string target;
    std::string error;
    std::string body;
    ConversationId conversation = 0;

    bool operator==(WhisperFailed const&) const = default;
};

/// The service has turned down a line or a whisper. It doesn't say which.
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
    /// What the answer has to name; never `party_slot`.
    std::uint8_t channel_index = 0;
    /// Tells the party from others that have the index before or after it.
    std::uint64_t party = 0;

    bool operator==(PartyInvitation const&) const = default;
};

/// What is known of one club, which users call a group.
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

/// The clubs that the last search found. Their details follow.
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

#pragma once

#include "core/games/sc2/conversation_key.h"
#include "core/games/sc2/native/routing.h"
#include "core/games/sc2/toon.h"

#include <variant>
#include <vector>

/// The requests of a signed-in client to the chat service.
namespace realm::request {

struct Catalog {
    std::uint32_t token = 0;
    /// A four-character code.
    std::uint32_t item = 0;
};

struct SelectToon {
    std::string name;
};

struct Directory {};
struct MemberCounts {};
struct ChannelList {};

struct Join {
    sc2::ConversationKey key;
    std::uint32_t token = 0;
};

struct Leave {
    std::uint8_t channel_index = 0;
};

struct Say {
    std::uint8_t channel_index = 0;
    std::string body;
};

struct Whisper {
    std::uint32_t presence_id = 0;
    std::string body;
};

struct AnswerPartyInvitation {
    std::uint8_t channel_index = 0;
    bool accept = false;
};

struct PublishPartyStatus {
    std::uint8_t channel_index = 0;
    std::uint32_t member_handle = 0;
};

struct ToonsOfFriend {
    std::uint32_t account_id = 0;
};

struct ResolveName {
    sc2::ToonFullName name;
};

struct WatchPresence {
    std::vector<sc2::ToonHandle> toons;
};

struct ReadProfile {
    std::uint32_t request_id = 0;
    sc2::ProfileAddress address;
};

struct OwnClubs {};

struct SearchClubs {
    std::string name;
};

struct ClubInfo {
    std::vector<std::uint32_t> club_ids;
};

struct AnswerClubInvitation {
    std::uint32_t club_id = 0;
    bool accept = false;
};

/// A request that is only acknowledged: a ping, a subscription, a lobby frame, a probe.
struct Routine {
    sc2::Route route;
};

} // namespace realm::request

namespace realm {

using ChatRequest =
    std::variant<request::Catalog, request::SelectToon, request::Directory, request::MemberCounts, request::ChannelList,
                 request::Join, request::Leave, request::Say, request::Whisper, request::AnswerPartyInvitation,
                 request::PublishPartyStatus, request::ToonsOfFriend, request::ResolveName, request::WatchPresence,
                 request::ReadProfile, request::OwnClubs, request::SearchClubs, request::ClubInfo,
                 request::AnswerClubInvitation, request::Routine>;

/// Reads the body of a request. Returns `IncompleteFrame` while some of it is missing.
CoreResult<ChatRequest> read_chat_request(sc2::Route, sc2::bsn::BitReader&);

} // namespace realm

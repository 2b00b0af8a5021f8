#pragma once
#include "core/games/sc2/native/records/chat.h"
#include "core/games/sc2/native/records/club.h"
#include "core/games/sc2/native/records/conference.h"
#include "core/games/sc2/native/records/connection.h"
#include "core/games/sc2/native/records/friends.h"
#include "core/games/sc2/native/records/presence.h"
#include "core/games/sc2/native/records/profile.h"
#include "core/games/sc2/native/records/toon.h"

#include <string_view>
#include <variant>

namespace sc2 {

/// One record that the service sent, decoded.
using NativeRecord =
    std::variant<Reflected, CommandResponse, ConnectionMessageFrame, ChatInvite, ClubInviteAction, ClubSearch, ClubInfo,
                 ClubSummaries, CacheStreamItems, ConferenceDescriptions, ConferenceMemberCounts, ChannelList, ChatJoin,
                 ChatMembership, ChatMessage, ChatWhisper, ChatWhisperEcho, ToonList, ToonSelected, PresenceFields,
                 PresenceUpdate, ToonNameResolved, MemberClanTag, ProfileReadResponse, ProfileAddressQueryResponse,
                 FriendsPage, FriendToonPage, AccountBlockPage, StartupSummary>;

/// The name of the record's variant in diagnostics, such as "ChatMessage" or "Friends".
std::string_view variant_name(NativeRecord const&);

} // namespace sc2

/*
 * Names a decoded record for diagnostics by using the index of its variant alternative to look up
 * a table of names.
 */
#include "core/games/sc2/native/records/record.h"

#include <iterator>

namespace sc2 {

// A `FriendsPage`, for example, has index 25 and gives "Friends". The view points into a string
// literal, so it may outlive the record.
std::string_view variant_name(NativeRecord const& record)
{
    // Must keep the order of the alternatives in `NativeRecord`. The names aren't always those of
    // the types: `ConnectionMessageFrame`, at index 2, is "MessageFrame".
    static constexpr std::string_view names[] = {"Reflected",
                                                 "CommandResponse",
                                                 "MessageFrame",
                                                 "ChatInvite",
                                                 "ClubInviteAction",
                                                 "ClubSearch",
                                                 "ClubInfo",
                                                 "ClubSummaries",
                                                 "CacheStreamItems",
                                                 "ConferenceDescriptions",
                                                 "ConferenceMemberCounts",
                                                 "ChannelList",
                                                 "ChatJoin",
                                                 "ChatMembership",
                                                 "ChatMessage",
                                                 "ChatWhisper",
                                                 "ChatWhisperEcho",
                                                 "ToonList",
                                                 "ToonSelected",
                                                 "PresenceFields",
                                                 "PresenceUpdate",
                                                 "ToonNameResolved",
                                                 "MemberClanTag",
                                                 "ProfileRead",
                                                 "ProfileAddressQuery",
                                                 "Friends",
                                                 "FriendToons",
                                                 "AccountBlocks",
                                                 "StartupSummary"};
    // Catches an alternative that is added or removed without its name. It compares only the
    // counts, so two swapped names would still compile.
    static_assert(std::size(names) == std::variant_size_v<NativeRecord>);
    // The record must hold a value. A variant that lost its value to an exception has the index
    // `variant_npos`, far beyond the table.
    return names[record.index()];
}

} // namespace sc2

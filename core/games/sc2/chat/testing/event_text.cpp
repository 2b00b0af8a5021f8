#include "core/games/sc2/chat/testing/event_text.h"

#include "core/games/sc2/chat/names.h"

#include <fmt/core.h>

namespace sc2::chat {
namespace {

using fmt::format;

std::string because(std::optional<std::uint16_t> reason)
{
    return reason.value_or(0) != 0 ? format(" ({})", *reason) : "";
}

struct EventText {
    auto operator()(PublicChannelCatalog const& e) { return format("catalog of {}", e.entries.size()); }
    auto operator()(ConferenceDirectory const& e) { return format("directory of {}", e.entries.size()); }
    auto operator()(ConferenceMemberCounts const& e) { return format("counts of {}", e.entries.size()); }
    auto operator()(ChannelJoined const& e) { return format("{}: joined {}", e.channel_slot, e.key.text()); }
    auto operator()(JoinFailed const& e)
    {
        return format("refused {}{}", e.key ? e.key->text() : "?", because(e.reason));
    }
    auto operator()(RosterUpdate const& e)
    {
        return format("{}: roster of {}{}", e.channel_slot, e.members.size(), e.roster_complete ? "" : " so far");
    }
    auto operator()(MemberJoined const& e)
    {
        return format("{}: {} comes", e.channel_slot, member_display_name(e.member));
    }
    auto operator()(MemberLeft const& e)
    {
        return format("{}: {} goes{}", e.channel_slot, member_display_name(e.member), because(e.reason));
    }
    auto operator()(RemovedFromChannel const& e) { return format("{}: removed{}", e.channel_slot, because(e.reason)); }
    auto operator()(Message const& e)
    {
        return format("{}: {}: {}", e.channel_slot, member_display_name(e.sender), e.body);
    }
    auto operator()(Whisper const& e) { return format("{} {}: {}", e.outgoing ? "to" : "from", e.peer, e.body); }
    auto operator()(FriendsSnapshot const& e) { return format("{} friends", e.friends.size()); }
    auto operator()(BlockList const& e) { return format("{} blocked", e.entries.size()); }
    auto operator()(NoChange const&) { return std::string("no change"); }
    auto operator()(WhisperFailed const& e) { return format("not to {}: {}", e.target, e.error); }
    auto operator()(WordsRefused const& e) { return e.text; }
    auto operator()(ClubInvitation const& e) { return format("invited to club {}", e.club_id); }
    auto operator()(PartyInvitation const& e)
    {
        return format("invited to party {} by {}", e.channel_index, e.inviter.value_or("?"));
    }
    auto operator()(ClubDetails const& e)
    {
        return format("{} {} is {}", e.from_membership_list ? "own club" : "club", e.club_id, e.name.value_or("?"));
    }
    auto operator()(ClubSearchResults const& e) { return format("found {} clubs", e.club_ids.size()); }
};

} // namespace

std::string event_text(Sc2ChatEvent const& event)
{
    return std::visit(EventText{}, event);
}

} // namespace sc2::chat

#pragma once

#include "core/games/sc2/chat/member_entry.h"
#include "ui/products/sc2/person.h"

#include <span>

namespace app {

using ui::PortraitImage;
using ui::PresenceStatus;
using ui::sc2::bare_name;
using ui::sc2::RelationRank;
using ui::sc2::RosterGroup;

/// A person in a conversation, in the form in which rows draw one. The name begins with the clan prefix, "<TAG> ".
/// Stored members are unranked; the roster and the transcript rank their own copies.
struct ChannelMember : ui::sc2::Sc2RosterEntry {
    std::string full_name;               ///< With its number.
    std::optional<WhisperTarget> person; ///< Who that is, whatever the name. None for the unknown.

    bool operator==(ChannelMember const&) const = default;
};

/// The name of someone whom the service hasn't named.
constexpr std::string_view unnamed_player = "A player";

/// An entry without a name takes that of the `listed` member with its id.
ChannelMember member_from_entry(sc2::chat::MemberEntry const&, std::span<ChannelMember const> listed);

/// None for a reference outside our atlases.
std::optional<PortraitImage> portrait_of(std::optional<sc2::chat::PortraitRef>);
PresenceStatus presence_of(sc2::PresenceKind);

ChannelMember const* find_member(std::span<ChannelMember const>, std::optional<std::uint32_t> member_id);

/// Whether a copy kept in a transcript is of this member. The id alone would not do: each channel and each session
/// gives out its own.
bool is_same_person(ChannelMember const& copy, ChannelMember const& member);

/// Portrait and clan tag follow a moment after a person has joined.
inline bool lacks_details(ChannelMember const& member)
{
    return !member.portrait || !member.clan_tag;
}

} // namespace app

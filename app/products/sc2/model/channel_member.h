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

/// A member of a conversation, with everything that a row draws. The name begins with the clan prefix, as in "<OWLS>
/// Ilka". `relation_rank` is set only in the copies that the roster and the transcript draw.
struct ChannelMember : ui::sc2::Sc2RosterEntry {
    std::string full_name;               ///< The name with its number, as in "Ilka#77"; empty if unknown.
    std::optional<WhisperTarget> person; ///< Identifies the person, whatever their name; none if unknown.

    bool operator==(ChannelMember const&) const = default;
};

/// The name shown for a person whom the service has not named.
constexpr std::string_view unnamed_player = "A player";

/// If the entry has no name, the name comes from the member with the same id in `listed`.
ChannelMember member_from_entry(sc2::chat::MemberEntry const&, std::span<ChannelMember const> listed);

/// Returns none if the reference lies outside the client's portrait atlases.
std::optional<PortraitImage> portrait_of(std::optional<sc2::chat::PortraitRef>);
PresenceStatus presence_of(sc2::PresenceKind);

ChannelMember const* find_member(std::span<ChannelMember const>, std::optional<std::uint32_t> member_id);

/// Whether `copy`, from a transcript, shows the same person as `member`. Compares names as well, because each channel
/// and each session assigns its own member ids.
bool is_same_person(ChannelMember const& copy, ChannelMember const& member);

/// The service reports portrait and clan tag a moment after a person has joined.
inline bool lacks_details(ChannelMember const& member)
{
    return !member.portrait || !member.clan_tag;
}

} // namespace app

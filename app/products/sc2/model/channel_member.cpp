/*
 * Converts the service's member entries, portrait references and presence values into the form
 * that the roster and transcript draw, and finds and compares members. What an entry lacks is
 * filled from the members already listed, or replaced by a neutral value.
 */
#include "app/products/sc2/model/channel_member.h"

#include "core/battle_tag.h"
#include "system/find.h"

#include <fmt/core.h>

#include <algorithm>

namespace app {
namespace {

// Valid atlas numbers are 0 to 16, and valid cells 0 to 35, as each atlas is a square of 6 by 6
// portraits.
constexpr std::uint16_t atlas_count = 17;
constexpr std::uint8_t atlas_columns = 6;

} // namespace

ChannelMember member_from_entry(sc2::chat::MemberEntry const& entry, std::span<ChannelMember const> listed)
{
    ChannelMember member{{.clan_tag = entry.clan_tag,
                          .presence_id = entry.presence_id,
                          .portrait = portrait_of(entry.presence_detail),
                          .member_id = entry.member_handle,
                          .presence = presence_of(entry.presence)}};
    member.person = entry.person;
    if (entry.display_name) {
        member.name = strip_discriminator(*entry.display_name);
        member.full_name = *entry.display_name;
    } else {
        // Name, full name and person come from the same listed member, so that they describe one
        // person.
        auto const* const known = find_member(listed, entry.member_handle);
        member.name = known ? known->name : unnamed_player;
        member.full_name = known ? known->full_name : "";
        member.person = known ? known->person : std::nullopt;
    }
    // A name taken from `listed` may already have its prefix, and adding another would give
    // "<OWLS> <OWLS> Ilka".
    if (member.clan_tag && !member.name.starts_with(ui::sc2::clan_prefix(*member.clan_tag)))
        member.name.insert(0, ui::sc2::clan_prefix(*member.clan_tag));
    return member;
}

std::optional<PortraitImage> portrait_of(std::optional<sc2::chat::PortraitRef> reference)
{
    if (!reference || reference->atlas >= atlas_count || reference->cell >= atlas_columns * atlas_columns)
        return std::nullopt;
    // Atlas 3 is read from "atlas-03.png". The cell is below 36 here, so the cast loses nothing.
    return PortraitImage{toolkit::asset(fmt::format("images/products/sc2/portraits/atlas-{:02}.png", reference->atlas)),
                         static_cast<std::uint8_t>(reference->cell), atlas_columns};
}

PresenceStatus presence_of(sc2::PresenceKind presence)
{
    // The cast needs both enums to have the same values in the same order. The assertion compares
    // just Unknown, so change the two enums together.
    static_assert(static_cast<int>(sc2::PresenceKind::Unknown) == static_cast<int>(PresenceStatus::Unknown));
    return static_cast<PresenceStatus>(presence);
}

ChannelMember const* find_member(std::span<ChannelMember const> members, std::optional<std::uint32_t> member_id)
{
    return first_with(members, member_id, &ChannelMember::member_id);
}

bool is_same_person(ChannelMember const& copy, ChannelMember const& member)
{
    // A copy without a name can be matched by its id alone. Otherwise the names are compared
    // without clan prefix, so that a copy made before the clan tag arrived still matches.
    return copy.member_id == member.member_id && (copy.name == unnamed_player || bare_name(copy) == bare_name(member));
}

} // namespace app

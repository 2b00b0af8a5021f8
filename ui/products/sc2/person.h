#pragma once

#include "ui/products/portrait.h"
#include "ui/products/presence.h"

#include <cstdint>
#include <optional>
#include <string>

namespace ui::sc2 {

/// A person's relation to the user. A clanmate who is also in the party counts as a clanmate.
enum class RelationRank : uint8_t { Clanmate, PartyMember, Other };

/// The sections of the roster, in their order.
enum class RosterGroup : uint8_t { Clan, Party, Friends, Everyone };

/// A person as the roster and the transcript show them.
struct Sc2RosterEntry {
    std::string name; ///< may begin with the clan prefix, as in "<OWLS> Ilka"
    std::optional<std::string> clan_tag;
    std::optional<uint32_t> presence_id;
    std::optional<PortraitImage> portrait;
    uint32_t member_id = 0;
    PresenceStatus presence = PresenceStatus::Available;
    bool same_clan = false;
    RelationRank relation_rank = RelationRank::Other;
    RosterGroup group = RosterGroup::Everyone;

    bool operator==(Sc2RosterEntry const&) const = default;
};

/// The prefix of the names of a clan's members, such as "<OWLS> ".
std::string clan_prefix(std::string const& tag);
/// The name without the person's clan prefix.
std::string_view bare_name(Sc2RosterEntry const&);

} // namespace ui::sc2

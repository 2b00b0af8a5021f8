#pragma once

#include "toolkit/image.h"

#include <cstdint>
#include <optional>
#include <string>

namespace ui::sc2 {

enum class PresenceStatus : uint8_t { Available, Away, Busy, InGame, Offline, Unknown };

/// How a person stands to the user. A clanmate who is in the party too counts as a clanmate.
enum class RelationRank : uint8_t { Clanmate, PartyMember, Other };

/// The sections of the roster, in their order.
enum class RosterGroup : uint8_t { Clan, Party, Friends, Everyone };

/// A whole picture, or one cell of a square atlas whose cells are numbered row by row.
struct PortraitImage {
    toolkit::Image image;
    uint8_t cell = 0;
    uint8_t columns = 1;

    bool operator==(PortraitImage const&) const = default;
};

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

/// What a clan's members carry before their names: "<OWLS> ".
std::string clan_prefix(std::string const& tag);
/// The name without the person's clan prefix.
std::string_view bare_name(Sc2RosterEntry const&);

std::string_view presence_word(PresenceStatus);
toolkit::Image presence_icon(PresenceStatus);
toolkit::Color presence_color(PresenceStatus);
/// Whether people in this state are drawn faint, since they are unlikely to answer.
bool is_dimmed(PresenceStatus);

} // namespace ui::sc2

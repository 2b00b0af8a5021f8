#pragma once

#include "core/games/sc2/chat/member_entry.h"
#include "core/games/sc2/toon.h"
#include "realm/cast.h"

#include <set>

namespace realm {

/// The properties of a person that the cast or a test can choose.
struct Persona {
    /// "Nova". It need not be unique: the character is called "Nova#123".
    std::string name;
    std::string clan_tag;
    /// Sent with the presence.
    std::optional<sc2::chat::PortraitRef> portrait;
    /// Sent only in the profile.
    std::optional<std::uint32_t> portrait_reward;
    sc2::PresenceKind presence = sc2::PresenceKind::Available;
    Relation relation = Relation::Stranger;
    /// Sent only for friends of the account.
    std::string full_name;
    std::string note;
    /// What friend lists show in place of the name. "Nova#1234" distinguishes friends with the same name.
    std::optional<std::string> battle_tag;
};

/// Returns a portrait that exists. Consecutive numbers get different ones.
sc2::chat::PortraitRef portrait_by_number(std::size_t);

/// A resident, or the character of a visitor.
struct Person : Persona {
    /// Also the presence id, and the id in the toon handle and in the profile address.
    std::uint32_t id = 0;
    std::uint32_t account_id = 0;
    std::set<std::uint32_t> clubs;
    std::set<std::uint32_t> club_invitations;

    bool is_online() const { return presence != sc2::PresenceKind::Offline; }
    bool is_friend() const { return relation == Relation::AccountFriend || relation == Relation::CharacterFriend; }

    sc2::ToonFullName toon_name() const;
    sc2::ToonHandle toon() const;
    sc2::ProfileAddress profile() const;
};

} // namespace realm

/*
 * Keeps the table of residents and looks them up by name. An account id is not stored: it is the
 * resident's position in the table added to a fixed start, and the battle tag is built from the
 * name and that id.
 */
#include "realm/cast.h"

#include "realm/account.h"

#include <algorithm>
#include <cassert>

namespace realm {
namespace {

using enum Mood;
using enum Relation;

constexpr std::uint32_t first_account_id = (1U << 31) + 101;

// The order decides the ids: Kestrel gets 2147483749, Juniper 2147483750. A row inserted in the
// middle shifts the ids of those after it. Names must be unique, since a lookup stops at the first
// match.
constexpr Resident residents[] = {
    {"Kestrel", "NITE", Available, AccountFriend, "2v2 on Thursdays"},
    {"Juniper", "NITE", Available, AccountFriend},
    {"Voidwalker", "", InGame, AccountFriend, "owes me a rematch"},
    {"Marrow", "HIVE", Away, CharacterFriend},
    {"Tinker", "", Busy, CharacterFriend},
    {"Halcyon", "NITE", Offline, AccountFriend},
    {"OldGuard", "", Offline, CharacterFriend, "taught me to wall off"},
    {"Brick"},
    {"Larvae", "HIVE"},
    {"CreepQueen", "HIVE"},
    {"Pylonious", "WARP"},
    {"Blinkwise", "WARP", InGame},
    {"Sundial", "WARP"},
    {"Stimmed", "MULE"},
    {"SiegeMode", "MULE", Busy},
    {"Dropship", "MULE"},
    {"Moth", "NITE"},
    {"Lantern", "NITE", Away},
    {"gg_wp"},
    {"Zoë"},
    {"Überfall", "", InGame},
    {"noodle"},
    {"BronzeHero"},
    {"QuietOne", "", Away},
    {"Ferrite"},
    {"FreshSpawn"},
    {"Tumbleweed"},
    {"Orbital", "MULE"},
    {"Parsec"},
    {"CheapGold", "", Offline, Blocked},
};

} // namespace

std::uint32_t Resident::account_id() const
{
    // Looking up the name first lets a copy of a resident get the same id.
    return first_account_id + static_cast<std::uint32_t>(&resident_named(name) - residents);
}

std::string Resident::battle_tag() const
{
    return battle_tag_of(name, account_id());
}

std::span<Resident const> cast()
{
    return residents;
}

Resident const& resident_named(std::string_view name)
{
    auto const* const found = std::ranges::find(residents, name, &Resident::name);
    assert(found != std::end(residents));
    return *found;
}

} // namespace realm

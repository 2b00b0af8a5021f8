/*
 * Fills the stage with the residents by joining two sources on the name: the table here gives
 * channels and portraits, and the shared resident record gives clan tag, mood, relation, note and
 * account id. `bring_in_cast` creates one person for each role and then lets that person enter the
 * listed channels. It has to run before a `Life` is built on the same stage, because `Life`
 * collects its residents once, in its constructor.
 */
#include "realm/sc2/cast.h"

#include "realm/sc2/directory.h"
#include "realm/sc2/stage.h"

namespace realm {
namespace {

using Portrait = sc2::chat::PortraitRef;
using Channel = sc2::ConversationKey::Public;
using ClubChannel = sc2::ConversationKey::Club;

constexpr Channel general{channel_id::general};
constexpr Channel team{channel_id::looking_for_team};
constexpr Channel strategy{channel_id::strategy};
constexpr Channel co_op{channel_id::co_op};
constexpr Channel arcade{channel_id::arcade};
constexpr ClubChannel night_shift{club_id::night_shift};
constexpr ClubChannel war_council{club_id::war_council};

/// A resident's properties in StarCraft II.
struct Role {
    std::string_view name;
    // May be empty. A friend without channels, such as Halcyon, is in no room at first, and `Life`
    // lets only such friends go offline.
    std::vector<sc2::ConversationKey> channels;
    std::optional<Portrait> portrait = {};
    std::optional<std::uint32_t> portrait_reward = {};
};

// A `portrait` is sent with the presence. A `portrait_reward` is an id from the portrait table, and clients must read
// the profile to get it.
std::vector<Role> roles()
{
    // Each name must be that of a known resident, since `resident_named` looks up the rest by it.
    // Both portraits may be left out, as for FreshSpawn.
    return {
        {"Kestrel", {general, team, night_shift, war_council}, Portrait{0, 3}},
        {"Juniper", {general, co_op, night_shift}, {}, 905359},
        {"Voidwalker", {general, strategy}, Portrait{2, 14}},
        {"Marrow", {general, strategy, war_council}, {}, 4392615},
        {"Tinker", {arcade}, Portrait{4, 21}},
        {"Halcyon", {}, {}, 5802296},
        {"OldGuard", {}, {}, 7454441},
        {"Brick", {general, team}, Portrait{1, 7}},
        {"Larvae", {general, strategy}, Portrait{1, 30}},
        {"CreepQueen", {general, strategy, war_council}, Portrait{3, 2}},
        {"Pylonious", {general, strategy}, Portrait{5, 11}},
        {"Blinkwise", {general, team}, Portrait{6, 25}},
        {"Sundial", {general, co_op}, Portrait{7, 5}},
        {"Stimmed", {general, team, strategy}, Portrait{8, 18}},
        {"SiegeMode", {general}, Portrait{9, 33}},
        {"Dropship", {general, team}, {}, 4288809372},
        {"Moth", {general, night_shift}, Portrait{10, 9}},
        {"Lantern", {general, night_shift}, Portrait{11, 16}},
        {"gg_wp", {general, arcade}, Portrait{12, 1}},
        {"Zoë", {general, co_op}, Portrait{13, 22}},
        {"Überfall", {general}, Portrait{14, 12}},
        {"noodle", {general, arcade, co_op}, Portrait{15, 27}},
        {"BronzeHero", {general, team}, Portrait{0, 20}},
        {"QuietOne", {general}, Portrait{2, 35}},
        {"Ferrite", {general, arcade}, Portrait{4, 6}},
        {"FreshSpawn", {general}},
        {"Tumbleweed", {arcade}, Portrait{6, 8}},
        {"Orbital", {strategy}, Portrait{8, 29}},
        {"Parsec", {co_op, team}, Portrait{9, 4}},
        {"CheapGold", {}},
    };
}

Persona persona_of(Role const& role, Resident const& resident)
{
    using enum sc2::PresenceKind;
    // Indexed by the numeric value of the resident's mood, so the order must follow that enum: 0
    // becomes `Available` and 3 becomes `Busy`. A mood above 4 would read past the end, so a new
    // one needs an entry here.
    constexpr sc2::PresenceKind by_mood[] = {Available, InGame, Away, Busy, Offline};
    return {.name = std::string(resident.name),
            .clan_tag = std::string(resident.clan_tag),
            .portrait = role.portrait,
            .portrait_reward = role.portrait_reward,
            .presence = by_mood[static_cast<std::size_t>(resident.mood)],
            .relation = resident.relation,
            .note = std::string(resident.note)};
}

} // namespace

void bring_in_cast(Stage& stage)
{
    for (auto const& role : roles()) {
        auto const& resident = resident_named(role.name);
        auto& person = stage.add(persona_of(role, resident));
        // The persona carries no account id, so it is set on the stage's own person, before that
        // person enters any room.
        person.account_id = resident.account_id();
        // Residents enter directly, without the checks that a client's join goes through. This is
        // how Kestrel gets into the private War Council.
        for (auto const& key : role.channels)
            stage.enter(person, stage.channel(key));
    }
}

} // namespace realm

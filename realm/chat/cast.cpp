/*
 * Fills a stage with its residents and puts them into the channels where they start. The list is
 * built afresh on each call and walked in order: a persona is added to the stage first, and the
 * resident that this returns then enters the channels in the persona's row.
 */
#include "realm/chat/cast.h"

#include "realm/chat/directory.h"
#include "realm/chat/stage.h"

namespace realm {
namespace {

using enum sc2::PresenceKind;
using enum Relation;
using Portrait = sc2::chat::PortraitRef;
using Channel = sc2::ConversationKey::Public;
using ClubChannel = sc2::ConversationKey::Club;

// Public channels and club channels are different key types. Both convert to `ConversationKey`, so
// one list of haunts can mix them.
constexpr Channel general{channel_id::general};
constexpr Channel team{channel_id::looking_for_team};
constexpr Channel strategy{channel_id::strategy};
constexpr Channel co_op{channel_id::co_op};
constexpr Channel arcade{channel_id::arcade};
constexpr ClubChannel night_shift{club_id::night_shift};
constexpr ClubChannel war_council{club_id::war_council};

struct Role {
    Persona persona;
    // Empty for Halcyon, OldGuard and CheapGold, who start offline: they are added to the stage
    // but enter no channel.
    std::vector<sc2::ConversationKey> haunts;
};

// Those without a portrait in their presence wear a reward of the portrait table, which takes a profile read.
std::vector<Role> roles()
{
    // The fields of a persona go by position, so a skipped one still needs its `{}` or `""`.
    // Blinkwise has `{}` after the portrait so that `InGame` lands in the fifth place. Juniper has
    // `{}` instead of a portrait, followed by the number of a reward.
    return {
        {{"Kestrel", "NITE", Portrait{0, 3}, {}, Available, AccountFriend, "", "2v2 on Thursdays"},
         {general, team, night_shift, war_council}},
        {{"Juniper", "NITE", {}, 905359, Available, AccountFriend}, {general, co_op, night_shift}},
        {{"Voidwalker", "", Portrait{2, 14}, {}, InGame, AccountFriend, "", "owes me a rematch"}, {general, strategy}},
        {{"Marrow", "HIVE", {}, 4392615, Away, CharacterFriend}, {general, strategy, war_council}},
        {{"Tinker", "", Portrait{4, 21}, {}, Busy, CharacterFriend}, {arcade}},
        {{"Halcyon", "NITE", {}, 5802296, Offline, AccountFriend}, {}},
        {{"OldGuard", "", {}, 7454441, Offline, CharacterFriend, "", "taught me to wall off"}, {}},
        {{"Brick", "", Portrait{1, 7}}, {general, team}},
        {{"Larvae", "HIVE", Portrait{1, 30}}, {general, strategy}},
        {{"CreepQueen", "HIVE", Portrait{3, 2}}, {general, strategy, war_council}},
        {{"Pylonious", "WARP", Portrait{5, 11}}, {general, strategy}},
        {{"Blinkwise", "WARP", Portrait{6, 25}, {}, InGame}, {general, team}},
        {{"Sundial", "WARP", Portrait{7, 5}}, {general, co_op}},
        {{"Stimmed", "MULE", Portrait{8, 18}}, {general, team, strategy}},
        {{"SiegeMode", "MULE", Portrait{9, 33}, {}, Busy}, {general}},
        {{"Dropship", "MULE", {}, 4288809372}, {general, team}},
        {{"Moth", "NITE", Portrait{10, 9}}, {general, night_shift}},
        {{"Lantern", "NITE", Portrait{11, 16}, {}, Away}, {general, night_shift}},
        {{"gg_wp", "", Portrait{12, 1}}, {general, arcade}},
        {{"Zoë", "", Portrait{13, 22}}, {general, co_op}},
        {{"Überfall", "", Portrait{14, 12}, {}, InGame}, {general}},
        {{"noodle", "", Portrait{15, 27}}, {general, arcade, co_op}},
        {{"BronzeHero", "", Portrait{0, 20}}, {general, team}},
        {{"QuietOne", "", Portrait{2, 35}, {}, Away}, {general}},
        {{"Ferrite", "", Portrait{4, 6}}, {general, arcade}},
        {{"FreshSpawn"}, {general}},
        {{"Tumbleweed", "", Portrait{6, 8}}, {arcade}},
        {{"Orbital", "MULE", Portrait{8, 29}}, {strategy}},
        {{"Parsec", "", Portrait{9, 4}}, {co_op, team}},
        {{"CheapGold", "", {}, {}, Offline, Blocked}, {}},
    };
}

} // namespace

void bring_in_cast(Stage& stage)
{
    // The list is a temporary that lives until the loop ends, so `persona` and `haunts` must not
    // be referred to after it.
    for (auto const& [persona, haunts] : roles()) {
        auto& resident = stage.add(persona);
        // Kestrel enters four channels in the order of the row. For Halcyon, the loop body doesn't
        // run.
        for (auto const& key : haunts)
            stage.enter(resident, stage.channel(key));
    }
}

} // namespace realm

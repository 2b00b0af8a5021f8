/*
 * Holds the fixed tables of channels, clubs and error texts, and hands them out as spans or as
 * pointers to single entries. The tables are constants with static storage, so these spans,
 * pointers and names stay valid for the whole run. Ids should be unique within a table, since a
 * lookup yields one entry.
 */
#include "realm/sc2/directory.h"

#include "system/find.h"

namespace realm {
namespace {

using enum ClubKind;
using enum ClubCategory;

// Clients get the channels in this order, as `sort_order` 0 to 5. A channel added here also
// appears in the depot's catalog, which is built from this table.
constexpr PublicChannel channel_table[] = {
    {channel_id::general, "General"},   {channel_id::looking_for_team, "Looking for Team"},
    {channel_id::strategy, "Strategy"}, {channel_id::co_op, "Co-op Missions"},
    {channel_id::arcade, "Arcade"},     {.id = channel_id::tournament, .name = "Tournament Finals", .is_full = true},
};

// The enumerators are unqualified, so `ClubKind` and `ClubCategory` must not share a name. The
// member counts are fixed figures that joining a club doesn't change.
constexpr Club club_table[] = {
    {club_id::night_shift, "Night Shift", Clan, Community, 38},
    {.id = club_id::war_council,
     .name = "War Council",
     .kind = Group,
     .category = Coaching,
     .member_count = 12,
     .is_private = true},
    {7003, "Macro Club", Group, Coaching, 412},
    {7004, "Harbour Barcraft Club", Group, Barcraft, 96},
    {7005, "Club Vespene", Group, EsportsTeam, 21},
    {7006, "Lunch Break Club", Group, Company, 17},
    {7007, "Nordic Ladder Club", Group, Region, 1240},
    {7008, "Campus Club", Group, School, 203},
    {7009, "Casters' Club", Group, Shoutcast, 58},
    {7010, "Cheese Tasting Club", Group, Other, 777},
    {7011, "Sunday League Club", Group, EsportsLeague, 164},
    {7012, "Tower Defence Club", Group, Arcade, 530},
    {7013, "Corner Cafe", Group, InternetCafe, 44},
    {7014, "New Players Welcome", Group, Community, 2915},
};

// Supplies the depot's error catalog. A code added to `error_code` needs a line here, or clients
// find no text for it.
constexpr ErrorText error_table[] = {
    {error_code::not_exists, "There is no such player."},
    {error_code::target_offline, "That player is offline."},
    {error_code::channel_full, "That channel is full."},
    {error_code::no_channel, "There is no such channel."},
    {error_code::already_member, "You are in that channel already."},
    {error_code::too_many_channels, "You are in too many channels."},
    {error_code::no_club, "There is no such group."},
    {error_code::not_club_member, "That group is for its members only."},
};

} // namespace

std::span<PublicChannel const> public_channels()
{
    return channel_table;
}

// Returns null for an unknown id, which joining reports as `no_channel`.
PublicChannel const* find_public_channel(std::uint16_t id)
{
    return first_with(public_channels(), id, &PublicChannel::id);
}

std::span<Club const> clubs()
{
    return club_table;
}

// Returns null for an unknown id. Joining turns that into `no_club`, while club summaries leave
// the id out.
Club const* find_club(std::uint32_t id)
{
    return first_with(clubs(), id, &Club::id);
}

std::span<ErrorText const> error_texts()
{
    return error_table;
}

} // namespace realm

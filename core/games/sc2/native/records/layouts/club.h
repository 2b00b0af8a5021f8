/*
 * Leaves most club records to the wire object, which reads them as club lists or as one value of
 * the record's own schema type. The two lists share a reader and differ in what they pass for the
 * list's end. Only the settings are read field by field, and their values are dropped.
 */
#pragma once
#include "core/games/sc2/native/records/club.h"
#include "core/games/sc2/native/records/connection.h"
#include "core/games/sc2/native/records/wire/wire.h"

namespace sc2::layout {

void club_info_response(auto& wire, ClubInfo& info)
{
    wire.club_list(info.clubs, ClubListEnd::Token);
}

void toon_clubs_response(auto& wire, ClubSummaries& summaries)
{
    wire.club_list(summaries.clubs, ClubListEnd::Ranks);
}

void search_clubs_response(auto& wire, ClubSearch& search)
{
    wire.value(here, wire.record_type(), search);
}

void member_clan_tags_response(auto& wire, MemberClanTag& tag)
{
    wire.value(here, wire.record_type(), tag);
}

void club_invite_action(auto& wire, ClubInviteAction& action)
{
    wire.value(here, wire.record_type(), action, bsn::Reflection::Refused);
}

void club_settings(auto& wire, StartupSummary& summary)
{
    wire.unused("description", long_text);
    wire.unused("message", long_text);
    wire.unused("setting_0", uint32);
    wire.unused("setting_1", uint32);
    for (auto const* setting : {"setting_2", "setting_3", "setting_4"})
        wire.unused_signed(setting);
    wire.describe("ClubSettings", "7 fields");
    // Replaces the whole summary, so members other than the kind return to their defaults.
    summary = {StartupSummary::club_settings};
}

} // namespace sc2::layout

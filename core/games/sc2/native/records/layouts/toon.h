#pragma once
#include "core/games/sc2/native/records/connection.h"
#include "core/games/sc2/native/records/layouts/shared.h"
#include "core/games/sc2/native/records/toon.h"

namespace sc2::layout {

void toon_list(auto& wire, ToonList& list)
{
    static constexpr ListForm displays{6, 50, "native ToonList contains too many displays"};

    auto const type = wire.element_type(wire.member_type(wire.record_type(), "m_toonDisplays"));
    wire.list("displays", list.displays, displays, [&](ToonDisplay& display) {
        wire.field("name", display.name, toon_name_text);
        wire.unused_signed("last_online");
        wire.unused("wire_layout_selector", obfuscation_selector(3));
        wire.unused("flags", uint32);
        wire.unused_member("profile", type, "m_profile");
        wire.member("realm", type, "m_realm", Labelled{display.realm, "toon realm"});
        wire.describe("Toon.Display", "5 fields");
    });
    wire.describe("ToonList", "1 field");
}

void toon_selected(auto& wire, ToonSelected& toon)
{
    static constexpr HandleWords words{"selected toon handle", "selected toon handle field", "selected toon program id",
                                       "selected toon region", "selected toon realm"};

    auto const type = wire.record_type();
    wire.unused_member("record_address", type, "m_recordAddress");
    toon_handle(wire, "handle", wire.member_type(type, "m_toonHandle"), toon.handle, words);
    wire.member("realm", type, "m_realm", Labelled{toon.realm, words.realm});
    wire.unused_member("last_logon", type, "m_lastLogon");
    wire.field("name", toon.name, toon_name_text);
    wire.describe("ToonSelected", "5 fields");
}

std::size_t welcome_achievements(auto& wire)
{
    auto const type = wire.element_type(wire.member_type(wire.record_type(), "m_achievementHandles"));
    return wire.unused_list("achievements", 0, {.count_bits = 4}, [&] {
        wire.unused_members(type, {"m_handle", "m_program"});
        wire.describe("AchievementHandle", "2 fields");
    });
}

std::size_t welcome_realm_map(auto& wire)
{
    static constexpr ListForm mappings{3, 4, "Welcome has too many realm mappings"};
    static constexpr ListForm sources{
        .count_bits = 5, .max_count = 16, .too_many = "Welcome realm mapping is too large", .label = ""};

    auto const mapping = wire.element_type(wire.member_type(wire.record_type(), "m_realmMapList"));
    auto const target = wire.member_type(mapping, "m_to");
    auto const source = wire.element_type(wire.member_type(mapping, "m_fromList"));
    return wire.unused_list("realm_map", 0, mappings, [&] {
        wire.unused_member("to.m_id", target, "m_id");
        wire.unused_member("to.m_programId", target, "m_programId");
        wire.unused("to.flag", wire_flag);
        wire.unused_member("to.m_region", target, "m_region");
        wire.unused_list("from", 0, sources, [&] { wire.unused_value(here, source); });
        wire.describe("RealmMap", "2 fields");
    });
}

std::size_t welcome_unlockables(auto& wire, std::size_t count)
{
    auto const type = wire.element_type(wire.member_type(wire.record_type(), "m_unlockablesFiles"));
    return wire.unused_list("unlockables", count, {8, 128, "Welcome has too many unlockable files"}, [&] {
        wire.unused("wire_layout_selector", obfuscation_selector(4));
        wire.unused_member("handle", type, "m_unlockDefinitionFileCacheHandle");
        wire.describe("UnlockableFile", "2 fields");
    });
}

/// When reading, `item_count` is the total length of three lists. When writing, all items are sent as unlockable files.
void toon_welcome(auto& wire, StartupSummary& summary)
{
    auto const type = wire.record_type();
    wire.unused_member("depot_region", type, "m_depotRegion");
    auto const achievements = welcome_achievements(wire);
    wire.unused_member("is_playing_from_igr", type, "m_isPlayingFromIGR");
    wire.unused_member("default_portrait", type, "m_defaultPortrait");
    wire.unused("portrait_wire_selector", obfuscation_selector(31));
    wire.unused_members(type, {"m_maxGameServerConnectTimeoutMS", "m_programName", "m_programFlags"});
    auto const mappings = welcome_realm_map(wire);
    auto const unlockables = welcome_unlockables(wire, summary.item_count);
    wire.unused("trailing_wire_selector", obfuscation_selector(3));
    wire.unused_member("max_map_favorites", type, "m_maxMapFavorites");
    wire.unused("intermediate_name_restriction", long_text);
    wire.unused("final_name_restriction", long_text);
    wire.unused_member("current_time", type, "m_currentTime");
    wire.describe("ToonWelcome", "13 fields");
    summary = {StartupSummary::toon_welcome, achievements + mappings + unlockables};
}

} // namespace sc2::layout

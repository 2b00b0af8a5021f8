#pragma once
#include "core/games/sc2/native/records/connection.h"
#include "core/games/sc2/native/records/wire/wire.h"

namespace sc2::layout {

// A chat client doesn't need any data of a season, so only the widths of the fields are known here.

void skip_optional(auto& wire, unsigned bits)
{
    if (wire.choose(false, optional_flag))
        wire.skip({bits});
}

void skip_block_82(auto& wire)
{
    wire.skip({32, 16, 32, 2});
}

void skip_block_85(auto& wire)
{
    skip_block_82(wire);
    wire.skip({3});
}

void ranked_matchmaker(auto& wire)
{
    wire.skip({64, 16, 19, 64, 16, 20, 16, 32, 64});
    skip_block_82(wire);
    wire.skip({32});
    wire.describe("RankedMatchmaker", "wire record");
}

void league(auto& wire)
{
    wire.skip({32, 64, 8});
    skip_block_85(wire);
    wire.describe("League", "wire record");
}

void league_configuration(auto& wire)
{
    skip_block_85(wire);
    wire.skip({64});
    skip_optional(wire, 32);
    wire.describe("LeagueConfiguration", "wire record");
}

void season_info(auto& wire)
{
    auto const scope = wire.enter("season");
    wire.skip({32, 10});
    skip_optional(wire, 32);
    wire.skip({16});
    skip_optional(wire, 16);
    wire.skip({32, 16, 16, 25});
    skip_optional(wire, 16);
    skip_optional(wire, 32);
    skip_optional(wire, 16);
    wire.skip({64});
    wire.describe("SeasonInfo", "wire record");
}

/// When reading, `item_count` is the total length of three lists. When writing, all items are sent as leagues.
void current_season_response(auto& wire, StartupSummary& summary)
{
    static constexpr ListForm matchmakers{7, 100, "current season has too many matchmakers"};
    static constexpr ListForm leagues{9, 448, "current season has too many leagues"};
    static constexpr ListForm configurations{9, 448, "current season has too many league configurations"};

    if (wire.choose("failure", summary.kind == StartupSummary::current_season_error, boolean)) {
        summary.kind = StartupSummary::current_season_error;
        wire.field("error", summary.item_count, uint16);
        return wire.describe("CurrentSeason", "failure");
    }

    wire.field("authority", filled(summary.complete), boolean);
    auto items = wire.unused_list("ranked", 0, matchmakers, [&] { ranked_matchmaker(wire); });
    items += wire.unused_list("leagues", summary.item_count, leagues, [&] { league(wire); });
    season_info(wire);
    items += wire.unused_list("configurations", 0, configurations, [&] { league_configuration(wire); });
    wire.describe("CurrentSeason", "5 fields");
    summary.kind = StartupSummary::current_season;
    summary.item_count = items;
}

} // namespace sc2::layout

#pragma once
#include "core/games/sc2/native/records/connection.h"
#include "core/games/sc2/native/records/profile.h"
#include "core/games/sc2/native/records/wire/wire.h"

namespace sc2::layout {

void profile_read_response(auto& wire, ProfileReadResponse& response)
{
    wire.value("result", wire.type_named("Battlenet::Profile::ProfileDataResponse"), response.result);
    wire.value("request_id", wire.type_named("Battlenet::Token"),
               Labelled{response.request_id, "profile read request id"});
    wire.describe("ProfileRead", "2 fields");
}

void address_query_response(auto& wire, ProfileAddressQueryResponse& response)
{
    wire.value(here, wire.record_type(), response);
}

void resolve_toon_name_response(auto& wire, ToonNameResolved& response)
{
    wire.value(here, wire.record_type(), response);
}

void settings_available(auto& wire, StartupSummary& summary)
{
    wire.unused_members(wire.record_type(), {"m_type", "m_path", "m_address"});
    wire.describe("ProfileSettings", "3 fields");
    summary = {StartupSummary::profile_settings, 1};
}

} // namespace sc2::layout

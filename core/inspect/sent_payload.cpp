/*
 * Chooses how an outgoing request is named and read. A route listed as a schema request is decoded
 * by the type of that name. If that fails, or the route isn't listed, the request's layout is
 * tried, and after that the payload becomes one raw row, so the caller gets a result either way.
 * Each attempt works on its own copy of the reader, so a failed one doesn't move the start of the
 * next.
 */
#include "core/inspect/sent_payload.h"

#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/native/records/decoders.h"
#include "core/games/sc2/native/request_layout.h"
#include "core/inspect/request_fields.h"

#include <algorithm>

namespace inspect {
namespace {

using sc2::Route;
using sc2::bsn::BitReader;
namespace service = sc2::service;

struct SchemaRequest {
    Route route;
    std::string_view name;
};

// Names lack the prefix that `full_name` adds, and with it they must match the schema to be
// decoded. A name is used for display even if decoding fails. Its first part needn't be the
// service's own name: one `service::club` route has a type in `S2Map`.
constexpr SchemaRequest schema_requests[] = {
    {{service::authentication, 0}, "Authentication::LogonRequest3"},
    {{service::authentication, 1}, "Authentication::ResumeRequest"},
    {{service::authentication, 2}, "Authentication::ProofResponse"},
    {{service::authentication, 16}, "Authentication::GenerateWebTokenRequest"},
    {{service::authentication, 17}, "Authentication::SingleSignOnRequest3"},
    {{service::connection, 5}, "Connection::EnableEncryption"},
    {{service::connection, 6}, "Connection::LogoutRequest"},
    {{service::connection, 9}, "Connection::ConnectionClosing"},
    {{service::connection, 10}, "Connection::Ping"},
    {{service::connection, 12}, "Connection::Pong"},
    {{service::connection, 13}, "Connection::MessageFrame"},
    {{service::friends, 6}, "Friends::ToonsOfFriendsRequest"},
    {{service::presence, 4}, "Presence::TemporaryPresenceRequest"},
    {{service::chat, 9}, "Chat::StatusChangeRequest"},
    {{service::chat, 10}, "Chat::CreateAndInviteRequest"},
    {{service::chat, 13}, "Chat::DatagramConnectionUpdate"},
    {{service::achievement, 0}, "Achievement::ListenRequest"},
    {{service::s2_master, 11}, "S2Master::MMQSubscribe"},
    {{service::s2_master, 17}, "S2Master::MMQGetInfoRequest"},
    {{service::party, 12}, "Party::BeginReadyProcess"},
    {{service::party, 14}, "Party::ReadyProcessUpdate"},
    {{service::party, 17}, "Party::ModifyNonLobbyAttributeList"},
    {{service::party, 19}, "Party::ModifyMapOptions"},
    {{service::club, 13}, "S2Map::S2ListMapFavoritesRequest"},
    {{service::club, 47}, "Club::ClubSubscribeRequest"},
    {{service::club, 51}, "Club::SearchClubsRequest"},
    {{service::club, 55}, "Club::GetClubInfoRequest"},
    {{service::profile, 1}, "Profile::AddressQueryRequest"},
    {{service::profile, 2}, "Profile::ResolveToonHandleToNameRequest"},
    {{service::profile, 3}, "Profile::ResolveToonNameToHandleRequest"},
    {{service::profile, 8}, "Profile::SendStatsUIEvent"},
    {{service::toon, 1}, "Toon::ToonCreateInit"},
    {{service::toon, 3}, "Toon::ToonCreateFinal"},
    {{service::toon, 4}, "Toon::ToonCreateCancel"},
    {{service::toon, 13}, "Toon::BillingUpdateNotify"},
    {{service::toon, 23}, "Toon::CaisTimeUpdate"},
};

struct ServiceName {
    std::uint8_t slot;
    std::string_view name;
};

// Used to make up names for routes with neither a schema request nor a named layout.
constexpr ServiceName service_names[] = {
    {service::authentication, "Authentication"},
    {service::connection, "Connection"},
    {service::friends, "Friends"},
    {service::presence, "Presence"},
    {service::chat, "Chat"},
    {service::s2_master, "S2Master"},
    {service::cache, "Cache"},
    {service::club, "Club"},
    {service::profile, "Profile"},
    {service::toon, "Toon"},
};

std::string full_name(std::string_view name)
{
    return fmt::format("Battlenet::Client::{}", name);
}

// Prefers the layout's name and otherwise makes one from the route: command 1 of the chat service
// becomes "Battlenet::Client::Chat::Command1Request". A service that isn't in the table is called
// "Native".
std::string name_outside_the_schema(Route route)
{
    // A layout may have no name. Its fields are still read later, under a made-up name.
    if (auto const* const layout = sc2::request::layout_for(route); layout && !layout->name.empty())
        return full_name(layout->name);
    auto const found = std::ranges::find(service_names, route.service, &ServiceName::slot);
    return full_name(
        fmt::format("{}::Command{}Request", found == std::end(service_names) ? "Native" : found->name, route.command));
}

/// Reads the fields in the order in which they were sent. Only in a message frame does it differ from the schema's.
CoreResult<FieldTraces> schema_traces(sc2::NativeProtocol const& protocol, Route route, sc2::TypeId type,
                                      BitReader& reader)
{
    // The decoder is used without a check, so the message frame's route must have a typed decoder.
    if (route == sc2::request_route::message_frame)
        return TRY(sc2::typed_decoder(route)->traced(protocol, type, reader)).fields;
    return TRY(sc2::bsn::decode_field_traced(protocol, reader, type, "value", 0, sc2::bsn::Reflection::Allowed)).traces;
}

CoreResult<NativePayload> by_schema(sc2::NativeProtocol const& protocol, Route route, std::string name,
                                    BitReader reader)
{
    // The type is looked up before `name` is moved into the payload below.
    auto const type = TRY(protocol.metadata().type_id_named(name));
    auto traces = TRY(schema_traces(protocol, route, type, reader));
    // Built after decoding, when the reader's position marks the end of the payload.
    NativePayload payload{std::move(name), type, {}, reader.position()};
    push_traces(payload.rows, std::move(traces));
    return payload;
}

NativePayload by_layout(sc2::NativeProtocol const& protocol, Route route, std::string name, BitReader reader)
{
    auto const start = reader.position();
    // The parent row has to precede its fields, but its end isn't known yet. It's filled in once
    // the layout has been read.
    InspectedFields rows{{"payload", std::string(split_type_name(name).short_name), "outgoing payload", start}};
    if (dissect_outgoing_request(protocol, route, reader, rows)) {
        rows.front().end_bit = reader.position();
    } else {
        // The failed attempt may have moved the reader and added rows. The raw row therefore runs
        // from the saved start to the reader's limit and replaces all of them. Its last value,
        // `false`, marks the range as inexact.
        auto const end = reader.bit_limit();
        rows = {{"payload", fmt::format("{} bits", end - start), "raw outgoing payload", start, end, 0, false}};
    }
    // Read before `rows` is moved, because the values in the braces below are evaluated from left
    // to right.
    auto const end = rows.front().end_bit;
    return {std::move(name), std::nullopt, std::move(rows), end};
}

} // namespace

NativePayload sent_payload(sc2::NativeProtocol const& protocol, Route route, BitReader const& reader)
{
    auto const request = std::ranges::find(schema_requests, route, &SchemaRequest::route);
    if (request == std::end(schema_requests))
        return by_layout(protocol, route, name_outside_the_schema(route), reader);
    // An error is dropped here: the type may be absent from the schema or the bits may not fit it,
    // and in both cases the layout comes next.
    if (auto payload = by_schema(protocol, route, full_name(request->name), reader))
        return *std::move(payload);
    // Keeps the name from the table, even if the layout has one of its own.
    return by_layout(protocol, route, full_name(request->name), reader);
}

} // namespace inspect

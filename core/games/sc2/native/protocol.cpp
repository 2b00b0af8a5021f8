/*
 * Ties the numeric routes of the native protocol to the types of its schema, and encodes requests
 * with them. The tables name each type by its full schema name; loading resolves the names to type
 * ids once, so later calls work with ids alone. A name or constant that the schema lacks makes
 * loading fail as a whole. After that, a request is built as a value, checked against the
 * metadata, and written behind the routing header of its route.
 */
#include "core/games/sc2/native/protocol.h"

#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/metadata/schema.h"

#include <algorithm>
#include <utility>

namespace sc2 {
namespace {

// A message from the server is identified by service and command together, since the same command
// number occurs in several services.
struct InboundRoute {
    Route route;
    std::string_view type_name;
};

// To accept another message, add a row here. The name must match the schema's exactly, because
// load looks up each row and gives up at the first unknown one. The service doesn't have to match
// the namespace in the name: command 13 of the club service carries a type from S2Map.
constexpr InboundRoute inbound_routes[] = {
    {{service::authentication, 0}, "Battlenet::Client::Authentication::LogonResponse3"},
    {{service::authentication, 1}, "Battlenet::Client::Authentication::ResumeResponse"},
    {{service::authentication, 2}, "Battlenet::Client::Authentication::ProofRequest"},
    {{service::authentication, 16}, "Battlenet::Client::Authentication::GenerateWebTokenResponse"},
    {{service::authentication, 18}, "Battlenet::Client::Authentication::Configuration"},
    {{service::connection, 1}, "Battlenet::Client::Connection::Boom"},
    {{service::connection, 3}, "Battlenet::Client::Connection::ServerVersion"},
    {{service::connection, 11}, "Battlenet::Client::Connection::RegulatorUpdate"},
    {{service::connection, 13}, "Battlenet::Client::Connection::MessageFrame"},
    {{service::connection, 14}, "Battlenet::Client::Connection::GameSiteInfo"},
    {{service::friends, 6}, "Battlenet::Client::Friends::ToonsOfFriendsNotify"},
    {{service::friends, 28}, "Battlenet::Client::Friends::FriendInvitationAddedNotify"},
    {{service::friends, 30}, "Battlenet::Client::Friends::FriendsListNotify5"},
    {{service::friends, 31}, "Battlenet::Client::Friends::AccountBlockAddedNotify"},
    {{service::friends, 33}, "Battlenet::Client::Friends::ToonBlockNotify"},
    {{service::presence, 0}, "Battlenet::Client::Presence::UpdateNotify"},
    {{service::presence, 1}, "Battlenet::Client::Presence::FieldSpecAnnounce"},
    {{service::presence, 3}, "Battlenet::Client::Presence::StatisticsUpdate"},
    {{service::presence, 4}, "Battlenet::Client::Presence::TemporaryPresenceResponse"},
    {{service::chat, 1}, "Battlenet::Client::Chat::MembershipChangeNotify"},
    {{service::chat, 4}, "Battlenet::Client::Chat::InviteNotify"},
    {{service::chat, 11}, "Battlenet::Client::Chat::MessageRecv"},
    {{service::chat, 13}, "Battlenet::Client::Chat::DatagramConnectionUpdate"},
    {{service::chat, 19}, "Battlenet::Client::Chat::WhisperRecv"},
    {{service::chat, 22}, "Battlenet::Client::Chat::ChannelListResponse"},
    {{service::chat, 24}, "Battlenet::Client::Chat::ConferenceDescriptions"},
    {{service::chat, 26}, "Battlenet::Client::Chat::ConferenceMemberCounts"},
    {{service::chat, 27}, "Battlenet::Client::Chat::JoinNotify2"},
    {{service::chat, 30}, "Battlenet::Client::Chat::WhisperEchoRecv"},
    {{service::chat, 33}, "Battlenet::Client::Chat::ModifyChannelListResponse2"},
    {{service::achievement, 2}, "Battlenet::Client::Achievement::Data"},
    {{service::s2_master, 27}, "Battlenet::Client::S2Master::CurrentSeasonResponse"},
    {{service::s2_master, 28}, "Battlenet::Client::S2Master::MMQGetListResponse"},
    {{service::s2_master, 36}, "Battlenet::Client::S2Master::MMQAnnounce"},
    {{service::cache, 9}, "Battlenet::Client::Cache::GetStreamItemsResponse"},
    {{service::party, 12}, "Battlenet::Client::Party::BeginReadyProcess"},
    {{service::party, 14}, "Battlenet::Client::Party::ReadyProcessUpdate"},
    {{service::party, 20}, "Battlenet::Client::Party::MapOptionsChange"},
    {{service::club, 13}, "Battlenet::Client::S2Map::S2ListMapFavoritesResponse"},
    {{service::club, 46}, "Battlenet::Client::Club::GetToonClubsResponse"},
    {{service::club, 49}, "Battlenet::Client::Club::ClubChangeNotification"},
    {{service::club, 51}, "Battlenet::Client::Club::SearchClubsResponse"},
    {{service::club, 53}, "Battlenet::Client::Club::GetMemberClanTagsResponse"},
    {{service::club, 54}, "Battlenet::Client::Club::InviteAction"},
    {{service::club, 55}, "Battlenet::Client::Club::GetClubInfoResponse"},
    {{service::club, 57}, "Battlenet::Client::Club::ClubSettings"},
    {{service::profile, 0}, "Battlenet::Client::Profile::ReadResponse"},
    {{service::profile, 1}, "Battlenet::Client::Profile::AddressQueryResponse"},
    {{service::profile, 3}, "Battlenet::Client::Profile::ResolveToonNameToHandleResponse"},
    {{service::profile, 4}, "Battlenet::Client::Profile::SettingsAvailable"},
    {{service::toon, 0}, "Battlenet::Client::Toon::ToonList"},
    {{service::toon, 2}, "Battlenet::Client::Toon::ToonCreateSetup"},
    {{service::toon, 6}, "Battlenet::Client::Toon::ToonSelected"},
    {{service::toon, 7}, "Battlenet::Client::Toon::ToonCreated"},
    {{service::toon, 8}, "Battlenet::Client::Toon::Failure"},
    {{service::toon, 10}, "Battlenet::Client::Toon::Welcome"},
    {{service::toon, 13}, "Battlenet::Client::Toon::BillingUpdateNotify"},
    {{service::toon, 14}, "Battlenet::Client::Toon::InitialNotifiesComplete"},
};

// Pairs a member of RequestTypes with the name that fills it. The member pointer lets a single
// loop in load assign all of them, without a line of code for each type.
struct NamedType {
    TypeId RequestTypes::*id;
    std::string_view type_name;
};

// A new member of RequestTypes needs a row here, or load leaves it unassigned. Besides requests,
// the table holds types that the server sends, such as LogonResponse3, and types outside the
// client namespaces, such as Battlenet::Token. Some names therefore also appear among the inbound
// routes; both lookups yield the id from the same metadata.
constexpr NamedType request_types[] = {
    {&RequestTypes::resume_request, "Battlenet::Client::Authentication::ResumeRequest"},
    {&RequestTypes::logon_request, "Battlenet::Client::Authentication::LogonRequest3"},
    {&RequestTypes::single_sign_on_request, "Battlenet::Client::Authentication::SingleSignOnRequest3"},
    {&RequestTypes::proof_response, "Battlenet::Client::Authentication::ProofResponse"},
    {&RequestTypes::enable_encryption, "Battlenet::Client::Connection::EnableEncryption"},
    {&RequestTypes::configuration, "Battlenet::Client::Authentication::Configuration"},
    {&RequestTypes::proof_request, "Battlenet::Client::Authentication::ProofRequest"},
    {&RequestTypes::resume_response, "Battlenet::Client::Authentication::ResumeResponse"},
    {&RequestTypes::ping, "Battlenet::Client::Connection::Ping"},
    {&RequestTypes::message_frame, "Battlenet::Client::Connection::MessageFrame"},
    {&RequestTypes::logon_response, "Battlenet::Client::Authentication::LogonResponse3"},
    {&RequestTypes::channel_list_request, "Battlenet::Client::Chat::ChannelListRequest"},
    {&RequestTypes::enum_conference_member_counts, "Battlenet::Client::Chat::EnumConferenceMemberCounts"},
    {&RequestTypes::enum_conference_descriptions, "Battlenet::Client::Chat::EnumConferenceDescriptions"},
    {&RequestTypes::status_change_request, "Battlenet::Client::Chat::StatusChangeRequest"},
    {&RequestTypes::toons_of_friends_request, "Battlenet::Client::Friends::ToonsOfFriendsRequest"},
    {&RequestTypes::address_query_request, "Battlenet::Client::Profile::AddressQueryRequest"},
    {&RequestTypes::resolve_toon_name_request, "Battlenet::Client::Profile::ResolveToonNameToHandleRequest"},
    {&RequestTypes::statistics_subscribe, "Battlenet::Client::Presence::StatisticsSubscribe"},
    {&RequestTypes::temporary_presence_request, "Battlenet::Client::Presence::TemporaryPresenceRequest"},
    {&RequestTypes::toon_full_name, "Battlenet::Toon::FullName"},
    {&RequestTypes::record_address, "Battlenet::Profile::RecordAddress"},
    {&RequestTypes::profile_data_response, "Battlenet::Profile::ProfileDataResponse"},
    {&RequestTypes::token, "Battlenet::Token"},
    {&RequestTypes::search_clubs_request, "Battlenet::Client::Club::SearchClubsRequest"},
    {&RequestTypes::club_info_request, "Battlenet::Client::Club::GetClubInfoRequest"},
};

// Refers to the type through the RequestTypes member, not by a second copy of its name, so the row
// stays constant while the id is known only after loading.
struct RequestRoute {
    Route route;
    TypeId RequestTypes::*id;
};

// Covers only part of the request types. Others, such as the address query or the club search,
// have no row, and request_type_for_route reports an error for their routes. To encode one of
// those, the caller passes the type id along with the route.
constexpr RequestRoute request_routes[] = {
    {request_route::logon, &RequestTypes::logon_request},
    {request_route::resume, &RequestTypes::resume_request},
    {request_route::proof_response, &RequestTypes::proof_response},
    {request_route::single_sign_on, &RequestTypes::single_sign_on_request},
    {request_route::enable_encryption, &RequestTypes::enable_encryption},
    {request_route::ping, &RequestTypes::ping},
    {request_route::message_frame, &RequestTypes::message_frame},
    {request_route::toons_of_friends, &RequestTypes::toons_of_friends_request},
    {request_route::statistics_subscribe, &RequestTypes::statistics_subscribe},
    {request_route::temporary_presence, &RequestTypes::temporary_presence_request},
    {request_route::status_change, &RequestTypes::status_change_request},
    {request_route::channel_list, &RequestTypes::channel_list_request},
    {request_route::conference_descriptions, &RequestTypes::enum_conference_descriptions},
    {request_route::conference_member_counts, &RequestTypes::enum_conference_member_counts},
};

// Copies a constant from the schema into a number of the caller's type. A value that doesn't fit
// is refused instead of being cut off: 300 for an 8-bit number fails, and so does a negative value
// for an unsigned one. On failure the number keeps its old value, and the error tells the name and
// the width that was needed.
template <typename Number>
CoreResult<> read_constant(NativeSchema const& schema, std::string_view name, Number& number)
{
    auto const found = schema.constants.find(name);
    if (found == schema.constants.end() || !std::in_range<Number>(found->second))
        return fail(CoreError::Metadata, "the native schema needs a constant {} of {} bits", name, 8 * sizeof number);
    number = static_cast<Number>(found->second);
    return {};
}

} // namespace

// The schema is parsed at the first call only, and the language makes other threads wait until
// that is done. The outcome is kept either way: after a failure, each later call returns the same
// error without another attempt. The pointer stays valid until the process ends, so callers may
// keep it.
CoreResult<NativeProtocol const*> NativeProtocol::load_builtin()
{
    // Never destroyed: a network thread may still be decoding while the program ends.
    static auto const& protocol = *new CoreResult<NativeProtocol>(load(builtin_schema_text()));
    if (!protocol)
        return fail(protocol.error());
    return &*protocol;
}

// For callers that can't continue without the protocol: a failure to load ends in a panic. Code
// that wants to report the error calls load_builtin instead.
NativeProtocol const& NativeProtocol::builtin()
{
    auto const protocol = load_builtin();
    if (!protocol)
        panic(protocol.error().to_string());
    // The first star opens the result, the second follows the pointer in it.
    return **protocol;
}

// The steps depend on each other. The metadata must exist before a name can be resolved, and the
// wire layouts are registered against that same metadata. Any failing step returns its error at
// once, and the half-filled protocol is dropped, so a returned protocol has all its tables,
// layouts and constants.
CoreResult<NativeProtocol> NativeProtocol::load(std::string_view schema_text)
{
    auto schema = TRY(parse_schema(schema_text));
    // Takes only the types out of the schema. Its wire orders, constants and assumed entries are
    // still needed below and must not be moved before their own step.
    NativeProtocol protocol(NativeMetadata(std::move(schema.types)));
    // Refers to the member inside the local protocol, so it may be used only until the return.
    auto const& metadata = protocol.metadata_;

    for (auto const& [route, type_name] : inbound_routes)
        protocol.routes_.set(route, TRY(metadata.type_id_named(type_name)));
    // Writes each id through the member pointer of its row, for instance into types_.ping for the
    // row of Connection::Ping.
    for (auto const& [id, type_name] : request_types)
        protocol.types_.*id = TRY(metadata.type_id_named(type_name));
    protocol.chat_line_ = TRY(ChatLineMembers::find(metadata));
    protocol.wire_layouts_ =
        TRY(WireLayouts::register_all(metadata, std::move(schema.wire_orders), schema.assumed_types));
    // Reading these after the moves above is fine, because the constants are a separate member of
    // the schema that no step has taken.
    TRY(read_constant(schema, "toon_select_check", protocol.constants_.toon_select_check));
    TRY(read_constant(schema, "cache_stream_check", protocol.constants_.cache_stream_check));
    TRY(read_constant(schema, "profile_read_path", protocol.constants_.profile_read_path));
    protocol.assumed_constants_ = std::move(schema.assumed_constants);
    return protocol;
}

// An id that the metadata doesn't know gives an error, not a status.
CoreResult<WireLayoutStatus> NativeProtocol::wire_layout_status(TypeId id) const
{
    return wire_layouts_.status(*TRY(metadata_.type_by_id(id)));
}

// Searches the rows in order by service and command. The table is short, so a linear search is
// enough.
CoreResult<TypeId> NativeProtocol::request_type_for_route(Route route) const
{
    auto const found = std::ranges::find(request_routes, route, &RequestRoute::route);
    // The error carries both numbers of the route, which is what one needs to add the missing row.
    if (found == std::end(request_routes))
        return fail(CoreError::unmapped_native_route(route.service, route.command));
    // The arrow binds tighter than the member pointer operator, so this reads types_.*(found->id):
    // the row selects the member, and this protocol supplies its id.
    return types_.*found->id;
}

// Uses up the members. The metadata and the type id guide the building, so a mismatch is reported
// here, before any byte is written.
CoreResult<BsnValue> NativeProtocol::build_struct(TypeId id, bsn::DraftMembers members) const
{
    return bsn::build(metadata_, id, bsn::members(std::move(members)));
}

// The routing header comes first, and the value follows in the same writer. The route and the type
// id are passed separately and aren't compared with the request table, so the caller must pair
// them correctly. If the encoding fails, the error is returned and the bytes written so far are
// discarded with the writer.
CoreResult<Bytes> NativeProtocol::encode_request(Route route, TypeId id, BsnValue const& value) const
{
    auto writer = TRY(native::write_routing_header(route));
    TRY(bsn::encode(*this, writer, id, value, bsn::Reflection::Allowed));
    // The bytes are moved out, so the writer can't be used afterwards.
    return std::move(writer).into_bytes();
}

// Builds and encodes in one step, for callers that don't need the value themselves. The same type
// id serves both halves, so the value always has the type it is encoded as. An error from building
// returns before the header is written.
CoreResult<Bytes> NativeProtocol::encode_struct(Route route, TypeId id, bsn::DraftMembers members) const
{
    return encode_request(route, id, TRY(build_struct(id, std::move(members))));
}

} // namespace sc2

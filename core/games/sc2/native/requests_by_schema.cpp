/*
 * Encodes requests whose fields the schema describes. Most functions only draft the members by
 * name and pass them, with a route and a schema type, to `NativeProtocol::encode_struct`.
 * `encode_message_frame` instead encodes its three fields one at a time to control their order,
 * and `encode_lobby_frames` builds two records with it. Limits on slots and on the number of toons
 * are checked here before anything is encoded.
 */
#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/native/channel_slot.h"
#include "core/games/sc2/native/requests.h"

namespace sc2::native {
namespace {

using bsn::alternative;
using bsn::elements;
using bsn::members;

// Wraps the fields of one header twice: as the alternative `kind` of a choice, and that choice as
// the single member `m_data`. This gives the different kinds of header one shape, so that they can
// stand in one list.
bsn::Draft frame_header(std::string_view kind, bsn::DraftMembers fields)
{
    return members({{"m_data", alternative(kind, members(std::move(fields)))}});
}

} // namespace

CoreResult<Bytes> encode_ping(NativeProtocol const& protocol, std::int64_t unix_microseconds)
{
    return protocol.encode_struct(request_route::ping, protocol.types().ping, {{"m_timeData", unix_microseconds}});
}

CoreResult<Bytes> encode_channel_list_request(NativeProtocol const& protocol)
{
    // Passes no members, as the request has no fields to fill. The two conference requests below
    // do the same.
    return protocol.encode_struct(request_route::channel_list, protocol.types().channel_list_request);
}

CoreResult<Bytes> encode_conference_descriptions_request(NativeProtocol const& protocol)
{
    return protocol.encode_struct(request_route::conference_descriptions,
                                  protocol.types().enum_conference_descriptions);
}

CoreResult<Bytes> encode_conference_member_counts_request(NativeProtocol const& protocol)
{
    return protocol.encode_struct(request_route::conference_member_counts,
                                  protocol.types().enum_conference_member_counts);
}

CoreResult<Bytes> encode_toons_of_friends_request(NativeProtocol const& protocol, std::uint32_t account_id)
{
    return protocol.encode_struct(request_route::toons_of_friends, protocol.types().toons_of_friends_request,
                                  {{"m_accountId", account_id}});
}

CoreResult<Bytes> encode_statistics_subscribe(NativeProtocol const& protocol, bool on)
{
    return protocol.encode_struct(request_route::statistics_subscribe, protocol.types().statistics_subscribe,
                                  {{"m_on", on}});
}

// An empty list is refused as well as one with more than ten toons, so callers with nothing to
// announce must skip the request.
CoreResult<Bytes> encode_temporary_presence(NativeProtocol const& protocol, std::span<ToonHandle const> toons)
{
    constexpr std::size_t most_toons = 10;
    if (toons.empty() || toons.size() > most_toons)
        return fail(CoreError::Native, "temporary presence requires between one and ten toon handles");

    // One struct draft per toon, in the order given. The program goes in as a `BsnFourCc`, unlike
    // the plain numbers around it.
    std::vector<bsn::Draft> handles;
    for (auto const& toon : toons) {
        handles.push_back(members({
            {"m_region", toon.region},
            {"m_programId", BsnFourCc{toon.program_id}},
            {"m_realm", toon.realm},
            {"m_id", toon.id},
        }));
    }
    return protocol.encode_struct(request_route::temporary_presence, protocol.types().temporary_presence_request,
                                  {{"m_toonList", elements(std::move(handles))}});
}

CoreResult<Bytes> encode_status_change(NativeProtocol const& protocol, std::uint8_t slot, std::uint32_t member_handle)
{
    constexpr int online = 1;
    constexpr int latest_expansion = 3;
    // Checked first, so that a bad slot fails before any draft is built.
    TRY(check_channel_slot(slot));
    // Status, expansion level and captain flag are fixed; only the channel and the member vary
    // between calls.
    auto party = members({{"m_partyStatus", online}, {"m_expansionLevel", latest_expansion}, {"m_captain", false}});
    return protocol.encode_struct(request_route::status_change, protocol.types().status_change_request,
                                  {
                                      {"m_channelIndex", slot},
                                      {"m_memberHandle", member_handle},
                                      {"m_statusChange", alternative("Party", std::move(party))},
                                  });
}

// Only the token and the name come from the caller. The type is fixed to groups, and category and
// locale are left at zero.
CoreResult<Bytes> encode_club_search(NativeProtocol const& protocol, std::uint32_t token, std::string_view name)
{
    constexpr int group = 1;
    constexpr int any_category = 0;
    constexpr BsnFourCc any_locale{};
    auto search = members({
        {"m_name", std::string(name)},
        {"m_type", group},
        {"m_category", any_category},
        {"m_locale", any_locale},
    });
    // The token sits one level deeper than the search itself, in a nested struct under the member
    // "SearchClubs".
    return protocol.encode_struct(request_route::club_search, protocol.types().search_clubs_request,
                                  {
                                      {"SearchClubs", members({{"m_token", token}})},
                                      {"m_search", alternative("Name", std::move(search))},
                                  });
}

CoreResult<Bytes> encode_club_info_request(NativeProtocol const& protocol, std::uint32_t token,
                                           std::span<std::uint32_t const> club_ids)
{
    // Each id becomes a draft of its own through the range constructor. An empty span gives an
    // empty list and isn't refused here.
    std::vector<bsn::Draft> clubs(club_ids.begin(), club_ids.end());
    return protocol.encode_struct(request_route::club_info, protocol.types().club_info_request,
                                  {{"m_token", token}, {"m_clubs", elements(std::move(clubs))}});
}

// Both levels have a member called `m_name`: the outer one holds the whole struct, the inner one
// just the name within it.
CoreResult<Bytes> encode_resolve_toon_name(NativeProtocol const& protocol, ToonFullName const& toon)
{
    auto name = members({
        {"m_region", toon.region},
        {"m_programId", BsnFourCc{toon.program_id}},
        {"m_realm", toon.realm},
        {"m_name", toon.name},
    });
    return protocol.encode_struct(request_route::resolve_toon_name, protocol.types().resolve_toon_name_request,
                                  {{"m_name", std::move(name)}});
}

// Writes one routed frame: payload, frame type, then the headers. The correlation id goes into its
// own header, marked as not being a reply, and the stream header says that no further frame
// belongs to this message.
CoreResult<Bytes> encode_message_frame(NativeProtocol const& protocol, std::uint8_t route_command,
                                       std::uint32_t correlation_id, ByteView payload)
{
    constexpr int routed_from_client = 129;
    constexpr BsnFourCc route_name{bsn::fourcc("TrnC")};
    // The content header's size is taken from the same `payload` that is sent below, so the two
    // can't disagree.
    auto headers = elements({
        frame_header("route", {{"m_name", route_name}, {"m_hash", 0}, {"m_command", route_command}}),
        frame_header("correlation", {{"m_id", correlation_id}, {"m_reply", false}}),
        frame_header("content", {{"m_size", payload.size()}, {"m_encoding", 1}}),
        frame_header("stream", {{"m_sequenceId", 1}, {"m_more", false}}),
    });
    // The order of this list is the order on the wire. The payload goes out before the headers
    // that describe it, so sorting these entries would change the record.
    bsn::DraftMembers in_wire_order{
        {"m_payload", to_bytes(payload)},
        {"m_frameType", routed_from_client},
        {"m_headers", std::move(headers)},
    };

    // Replaces `encode_struct`: the routing header comes first, and then the fields go one by one
    // into the same writer.
    auto writer = TRY(write_routing_header(request_route::message_frame));
    for (auto& [name, draft] : in_wire_order) {
        // Each field's type is looked up by name, so a name that the schema's struct lacks ends
        // the encoding with an error. The draft is moved out, which is why the loop takes its
        // entries by non-const reference.
        auto const type = TRY(protocol.metadata().struct_field_named(protocol.types().message_frame, name));
        auto const value = TRY(bsn::build(protocol.metadata(), type, std::move(draft)));
        TRY(bsn::encode(protocol, writer, type, value, bsn::Reflection::Allowed));
    }
    return std::move(writer).into_bytes();
}

// With `counter` 7, the first record has correlation id 7 and the second has 6. The subtraction is
// unsigned, so a counter of 0 gives the second record 4294967295.
CoreResult<std::array<Bytes, 2>> encode_lobby_frames(NativeProtocol const& protocol, std::uint32_t counter)
{
    // Commands and payloads are fixed, 4 bytes in the first record and 11 in the second; only the
    // correlation ids depend on the caller.
    constexpr std::uint8_t first_command = 3;
    constexpr std::uint8_t first_payload[] = {0, 0, 0, 0};
    constexpr std::uint8_t second_command = 2;
    constexpr std::uint8_t second_payload[] = {0x03, 0x00, 0x80, 0x05, 0x7E, 0x40, 0x02, 0x02, 0x0A, 0x03, 0x01};

    // If either record fails to encode, the error is returned and the caller gets neither.
    auto first = TRY(encode_message_frame(protocol, first_command, counter, first_payload));
    auto second = TRY(encode_message_frame(protocol, second_command, counter - 1, second_payload));
    return std::array{std::move(first), std::move(second)};
}

} // namespace sc2::native

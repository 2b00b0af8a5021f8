/*
 * Turns one native capture into a record for the viewer. The route must be present, because it
 * decides how the payload is read; a capture without one gives nothing. Sent and received payloads
 * take separate paths, and the resulting type name supplies the service and summary. With
 * `Detail::Names` the work ends there. Otherwise secrets in the payload rows are replaced first,
 * and then the route, the notes and the padding are put around them.
 */
#include "core/inspect/native_record.h"

#include "core/capture/native_secrets.h"
#include "core/games/sc2/native/dispatch.h"
#include "core/games/sc2/native/request_layout.h"
#include "core/inspect/native_payload.h"
#include "core/inspect/native_values.h"
#include "core/inspect/preview.h"
#include "core/inspect/sent_payload.h"

namespace inspect {
namespace {

using sc2::RoutingHeader;

// 32,768 bits, or 4 KiB. A list shows a longer payload under its route's type without decoding it.
constexpr std::uint64_t long_record_bits = 8 * 4096;

std::string type_name_of(sc2::NativeProtocol const& protocol, sc2::TypeId id)
{
    auto const type = protocol.metadata().type_by_id(id);
    return type && (*type)->name ? *(*type)->name : fmt::format("type #{}", id);
}

CoreResult<NativePayload> received_payload(sc2::NativeProtocol const& protocol, RoutingHeader header,
                                           sc2::bsn::BitReader reader, Detail detail)
{
    // A shorter record is decoded even though only its name is kept, so that one that fails is
    // left out of the list.
    if (detail == Detail::Names) {
        // The client has already decoded the record, and a list with many long records must open quickly.
        if (reader.remaining() > long_record_bits)
            return NativePayload{type_name_of(protocol, TRY(protocol.record_type_for_route(*header.route())))};
        return NativePayload{type_name_of(protocol, TRY(sc2::decode_record(protocol, header, reader)).type_id)};
    }

    auto const start = reader.position();
    auto decoded = TRY(sc2::decode_record_traced(protocol, header, reader));

    // The payload ends at the reader's limit and not where the decoder stopped, so bits left
    // unread don't count as padding.
    NativePayload payload{type_name_of(protocol, decoded.type_id), decoded.type_id, {}, reader.bit_limit()};
    // A typed record always has a trace of itself. If that is the only one, its fields were not traced.
    std::size_t const fewest_traces = std::holds_alternative<sc2::Reflected>(decoded.record) ? 1 : 2;
    // A reflected value may be a lone number without parts, so one trace is enough for it. Other
    // records with fewer than two get their rows from the decoded value instead.
    if (decoded.fields.size() >= fewest_traces)
        push_traces(payload.rows, std::move(decoded.fields));
    else
        push_decoded_payload(payload.rows, decoded.record, start, payload.end_bit);
    return payload;
}

// The reader starts behind the routing header. The caller must have checked that there is a route.
// `detail` is passed on for received records only.
CoreResult<NativePayload> payload_of(NativeCapture const& capture, sc2::NativeProtocol const& protocol, Detail detail)
{
    auto const reader =
        TRY(sc2::bsn::BitReader::create(capture.bytes, capture.bit_length, capture.routing.bit_length()));
    if (capture.direction == Direction::Outgoing)
        return sent_payload(protocol, *capture.routing.route(), reader);
    return received_payload(protocol, capture.routing, reader, detail);
}

InspectedFields route_fields(RoutingHeader header)
{
    constexpr auto flag_bit = RoutingHeader::command_bits;
    auto const [slot, command] = *header.route();
    auto const end = header.bit_length();
    return {
        {"route", fmt::format("slot {}, command {}", slot, command), "routing header", 0, end, 0, true,
         BitRegion::Routing},
        {"route.command_id", std::to_string(command), "uint6", 0, flag_bit, 1, true, BitRegion::Routing},
        {"route.service_present", "true", "bool", flag_bit, flag_bit + 1, 1, true, BitRegion::Routing},
        {"route.service_slot", std::to_string(slot), "uint4", flag_bit + 1, end, 1, true, BitRegion::Routing},
    };
}

bool is_unverified(sc2::NativeProtocol const& protocol, sc2::Route route, std::optional<sc2::TypeId> type)
{
    // A payload without a schema type is judged by the request layout of its route. If there is no
    // layout, or no status below, the answer is false and no note is shown.
    if (!type) {
        auto const* const layout = sc2::request::layout_for(route);
        return layout && protocol.is_assumed(layout->constant);
    }
    auto const status = protocol.wire_layout_status(*type);
    return status && status->kind == sc2::WireLayoutStatus::Kind::Unverified;
}

void push_audit_notes(InspectedFields& rows, NativeCapture const& capture, bool is_unverified)
{
    auto const push_note = [&](std::string path, std::string text, std::string_view label) {
        // A note belongs to no bits, so it gets an empty range where the header ends, such as
        // 11..11.
        auto const place = capture.routing.bit_length();
        rows.push_back({std::move(path), std::move(text), label, place, place, 0, true, BitRegion::Header});
    };
    if (is_unverified)
        push_note("audit.wire_layout",
                  "the captured field order has not been verified with distinct values for every field",
                  "unverified wire layout");
    if (capture.routing.route() == sc2::logon_route::web_token)
        push_note("audit.route_mapping",
                  fmt::format("Authentication/16 matches the complete GenerateWebToken{0} schema, but "
                              "GenerateAppToken{0} has the same wire shape",
                              capture.direction == Direction::Incoming ? "Response" : "Request"),
                  "candidate route identity");
}

} // namespace

std::optional<InspectedRecord> inspect_native(NativeCapture const& capture, sc2::NativeProtocol const& protocol,
                                              Detail detail)
{
    auto const route = capture.routing.route();
    if (!route)
        return std::nullopt;
    auto payload = payload_of(capture, protocol, detail);
    if (!payload)
        return std::nullopt;

    // Both parts are views into `type_name`, so that string is copied below and not moved.
    // "Battlenet::Client::Chat::MessageRecv" gives "Chat" and "MessageRecv".
    auto const [service, short_name] = split_type_name(payload->type_name);
    InspectedRecord record{
        .service = std::string(service),
        .summary = std::string(short_name),
        .message_name = payload->type_name,
        .size = capture.bytes.size(),
        .direction = capture.direction,
        .service_slot = route->service,
        .command = route->command,
    };
    if (detail == Detail::Names)
        return record;

    auto& rows = record.fields = std::move(payload->rows);
    // Runs before the header rows are inserted, so only payload rows are tested. A replaced row
    // keeps its path and range.
    for (auto& row : rows)
        if (is_native_secret(capture.routing, row.path, row.type_label))
            row.value = redacted;
    auto header = route_fields(capture.routing);
    push_audit_notes(header, capture, is_unverified(protocol, *route, payload->type_id));
    rows.insert(rows.begin(), std::move_iterator(header.begin()), std::move_iterator(header.end()));
    // For 10 bytes with content up to bit 75, the padding is 75..80.
    if (auto const end = 8 * capture.bytes.size(); payload->end_bit < end)
        rows.push_back({"padding", "ignored", "unused bits", payload->end_bit, end, 0, true, BitRegion::Padding});
    // This is only a view: the captured bytes must outlive the record, whose `captured` is not set
    // here.
    record.payload = capture.bytes;
    record.bit_length = payload->end_bit;
    return record;
}

} // namespace inspect

/*
 * Decodes the body that follows a routing header into a `NativeRecord`. The service slot and
 * command form a route, the protocol metadata maps the route to a type, and then either the typed
 * decoder for that route or the schema decoder reads the bits. Records from the server pass
 * through `fill` or `decode_record_traced`, while requests from a client have a type lookup and
 * rules of their own. Only `decode_record` adds the route to errors in the body. The traced path
 * may read a body twice, so it relies on the reader's start and end positions being exact.
 */
#include "core/games/sc2/native/dispatch.h"

#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/native/records/decoders.h"

namespace sc2 {
namespace {

// The slot is optional in the header, and no route can be formed without it. The entry points
// therefore stop here before they read any of the body.
[[gnu::cold]] tl::unexpected<CoreError> fail_without_service(std::string_view sender)
{
    return fail(CoreError::Native, "native {} record has no service slot", sender);
}

// The assignment happens only after decoding has succeeded, so on an error the record keeps what
// it held before.
CoreResult<> reflect(NativeRecord& record, NativeProtocol const& protocol, TypeId type_id, bsn::BitReader& reader,
                     bsn::Reflection reflection)
{
    record = Reflected{TRY(bsn::decode_value(protocol, reader, type_id, reflection))};
    return {};
}

// Rewraps only `BsnWire` and `Native` errors, and both come out as `Native`. Other kinds, such as
// the one for an incomplete frame, pass through unchanged, so callers can still tell them apart.
[[gnu::cold]] CoreError told_with_route(CoreError error, NativeProtocol const& protocol, Route route, TypeId type_id,
                                        std::uint64_t bits_read)
{
    if (!error.is(CoreError::BsnWire) && !error.is(CoreError::Native))
        return error;
    return {CoreError::Native,
            fmt::format("{}; native route slot={} command={}, root {} (#{}), payload bits 0..{}", error.detail(),
                        route.service, route.command, protocol.metadata().type_name(type_id), type_id, bits_read)};
}

// Decodes straight into the caller's object. After an error the object may be half filled, and
// `decode_record` then overwrites it with the error.
CoreResult<> fill(DecodedRecord& blank, NativeProtocol const& protocol, RoutingHeader const& header,
                  bsn::BitReader& reader)
{
    if (!header.service_slot)
        return fail_without_service("server");
    Route const route{*header.service_slot, header.command_id};
    // An unknown route fails here, before decoding starts, so that error doesn't pass through
    // `told_with_route`.
    auto const type_id = blank.type_id = TRY(protocol.record_type_for_route(route));
    auto const start = reader.position();

    auto const* typed = typed_decoder(route);
    // A typed decoder takes precedence. The fallback refuses reflection, so a type whose members
    // the schema doesn't know gives an error instead of a partial record.
    auto outcome = typed ? typed->fill(blank.record, protocol, type_id, reader)
                         : reflect(blank.record, protocol, type_id, reader, bsn::Reflection::Refused);
    if (outcome) [[likely]]
        return {};
    // The difference is unsigned and would wrap to a huge number if the position were before the
    // start, hence the fallback to 0.
    auto const bits_read = reader.position() > start ? reader.position() - start : 0;
    return fail(told_with_route(std::move(outcome).error(), protocol, route, type_id, bits_read));
}

/// Decodes the body again by the schema, to trace its fields. Returns no traces if the length differs.
inspect::FieldTraces schema_traces(NativeProtocol const& protocol, TypeId type_id, bsn::BitReader const& at_end,
                                   std::uint64_t start)
{
    // The new reader ends where the first decoding stopped. Nothing remaining therefore means that
    // both decodings used the same number of bits.
    auto reader = bsn::BitReader::create(at_end.bytes(), at_end.position(), start);
    if (!reader)
        return {};
    auto traced = bsn::decode_value_traced(protocol, *reader, type_id);
    if (!traced || reader->remaining() != 0)
        return {};
    return std::move(traced->traces);
}

} // namespace

CoreResult<DecodedRecord> decode_record(NativeProtocol const& protocol, RoutingHeader const& header,
                                        bsn::BitReader& reader)
{
    // The record is built in the return value, because moving it would cost as much as decoding it.
    CoreResult<DecodedRecord> decoded(tl::in_place);
    if (auto outcome = fill(*decoded, protocol, header, reader); !outcome) [[unlikely]]
        decoded = fail(std::move(outcome).error());
    return decoded;
}

// The two branches report errors differently: a typed decoder's error is returned as it is, but
// one from the schema branch has gone through `decode_record` and names the route.
CoreResult<TracedNativeRecord> decode_record_traced(NativeProtocol const& protocol, RoutingHeader const& header,
                                                    bsn::BitReader& reader)
{
    if (!header.service_slot)
        return fail_without_service("server");
    Route const route{*header.service_slot, header.command_id};
    auto const type_id = TRY(protocol.record_type_for_route(route));
    auto const start = reader.position();

    TracedNativeRecord result{.type_id = type_id};
    if (auto const* typed = typed_decoder(route)) {
        auto traced = TRY(typed->traced(protocol, type_id, reader));
        result.record = std::move(traced.record);
        result.fields = std::move(traced.fields);
    } else {
        result.record = TRY(decode_record(protocol, header, reader)).record;
    }
    // Fields are empty here after the schema branch, or if the typed decoder gave no traces. The
    // reader already stands at the end of the body, which `schema_traces` needs as its limit.
    if (result.fields.empty())
        result.fields = schema_traces(protocol, type_id, reader, start);
    return result;
}

// Looks the type up among the requests, not among the records that a server sends.
CoreResult<DecodedRecord> decode_client_record(NativeProtocol const& protocol, RoutingHeader const& header,
                                               bsn::BitReader& reader)
{
    if (!header.service_slot)
        return fail_without_service("client");
    Route const route{*header.service_slot, header.command_id};
    auto const type_id = TRY(protocol.request_type_for_route(route));

    DecodedRecord decoded;
    decoded.type_id = type_id;
    // This request yields an empty `Reflected` without reading any bits. The message frame borrows
    // the decoder found by `typed_decoder`, so that route must keep its entry there. The remaining
    // requests allow reflection, unlike records from the server.
    if (route == request_route::enable_encryption)
        decoded.record = Reflected{};
    else if (route == request_route::message_frame) // Has the same format in both directions.
        TRY(typed_decoder(route)->fill(decoded.record, protocol, type_id, reader));
    else
        TRY(reflect(decoded.record, protocol, type_id, reader, bsn::Reflection::Allowed));
    return decoded;
}

} // namespace sc2

#include "core/games/sc2/native/dispatch.h"

#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/native/records/decoders.h"

namespace sc2 {
namespace {

CoreResult<Route> route_of(RoutingHeader header, std::string_view sender)
{
    if (auto const route = header.route())
        return *route;
    return fail(CoreError::Native, "native {} record has no service slot", sender);
}

CoreResult<NativeRecord> reflect(NativeProtocol const& protocol, TypeId type_id, bsn::BitReader& reader,
                                 bsn::Reflection reflection)
{
    return Reflected{TRY(bsn::decode_value(protocol, reader, type_id, reflection))};
}

[[gnu::cold]] CoreError told_with_route(CoreError error, NativeProtocol const& protocol, Route route, TypeId type_id,
                                        std::uint64_t bits_read)
{
    if (!error.is(CoreError::BsnWire) && !error.is(CoreError::Native))
        return error;
    return {CoreError::Native,
            fmt::format("{}; native route slot={} command={}, root {} (#{}), payload bits 0..{}", error.detail(),
                        route.service, route.command, protocol.metadata().type_name(type_id), type_id, bits_read)};
}

/// Reads a decoded body once more, by the schema alone. A reading that ends elsewhere shows nothing.
inspect::FieldTraces schema_traces(NativeProtocol const& protocol, TypeId type_id, bsn::BitReader const& at_end,
                                   std::uint64_t start)
{
    auto reader = bsn::BitReader::create(at_end.bytes(), at_end.position(), start);
    if (!reader)
        return {};
    auto traced = bsn::decode_value_traced(protocol, *reader, type_id);
    if (!traced || reader->remaining() != 0)
        return {};
    return std::move(traced->traces);
}

} // namespace

CoreResult<DecodedRecord> decode_record(NativeProtocol const& protocol, RoutingHeader header, bsn::BitReader& reader)
{
    auto const route = TRY(route_of(header, "server"));
    auto const type_id = TRY(protocol.record_type_for_route(route));
    auto const start = reader.position();

    auto const* typed = typed_decoder(route);
    auto record =
        typed ? typed->live(protocol, type_id, reader) : reflect(protocol, type_id, reader, bsn::Reflection::Refused);
    if (!record) {
        auto const bits_read = reader.position() > start ? reader.position() - start : 0;
        return fail(told_with_route(std::move(record).error(), protocol, route, type_id, bits_read));
    }
    return DecodedRecord{*std::move(record), type_id};
}

CoreResult<TracedNativeRecord> decode_record_traced(NativeProtocol const& protocol, RoutingHeader header,
                                                    bsn::BitReader& reader)
{
    auto const route = TRY(route_of(header, "server"));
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
    if (result.fields.empty())
        result.fields = schema_traces(protocol, type_id, reader, start);
    return result;
}

CoreResult<DecodedRecord> decode_client_record(NativeProtocol const& protocol, RoutingHeader header,
                                               bsn::BitReader& reader)
{
    auto const route = TRY(route_of(header, "client"));
    auto const type_id = TRY(protocol.request_type_for_route(route));
    if (route == request_route::enable_encryption)
        return DecodedRecord{Reflected{}, type_id};

    // Message frames look the same in both directions.
    auto record =
        TRY(route == request_route::message_frame ? typed_decoder(route)->live(protocol, type_id, reader)
                                                  : reflect(protocol, type_id, reader, bsn::Reflection::Allowed));
    return DecodedRecord{std::move(record), type_id};
}

} // namespace sc2

/*
 * Turns a typed record into the bytes of one message. A command response is written by hand, while
 * any other record finds its route in the table, gets that route's header, and is then walked
 * field by field by a `Wire` that writes into the same bit writer.
 */
#include "realm/records/encode.h"

#include "core/games/sc2/native/records/layouts/routes.h"
#include "realm/records/writing.h"

#include <algorithm>

namespace realm {
namespace {

using sc2::RoutingHeader;
using WritingWire = sc2::layout::Wire<Writing, sc2::layout::NoTrace>;

CoreResult<Bytes> encode_command_response(sc2::CommandResponse response)
{
    sc2::bsn::BitWriter writer;
    TRY(writer.write_bits(response.command_id, RoutingHeader::command_bits));
    // A zero bit in the place where the header would announce a service.
    TRY(writer.write_bits(0, 1));
    TRY(writer.write_bits(response.result, RoutingHeader::result_bits));
    return std::move(writer).into_bytes();
}

} // namespace

CoreResult<Bytes> encode_record(sc2::NativeRecord record, sc2::NativeProtocol const& protocol)
{
    if (auto const* response = std::get_if<sc2::CommandResponse>(&record))
        return encode_command_response(*response);

    auto const& routes = sc2::layout::typed_routes<WritingWire>;
    // The first route that carries the record wins, so the order of the table matters if several
    // could.
    auto const typed = std::ranges::find_if(routes, [&](auto const& route) { return route.carries(record); });
    if (typed == routes.end())
        return fail(CoreError::Native, "no route carries this {} record", sc2::variant_name(record));

    auto const type = TRY(protocol.record_type_for_route(typed->route));
    auto writer = TRY(sc2::native::write_routing_header(typed->route));
    sc2::layout::NoTrace no_trace;
    WritingWire wire(protocol, type, Writing(writer), no_trace);
    typed->walk(wire, record);
    // The walk returns nothing and leaves its failure in the wire. Without this check, a
    // half-written record would go out as a success.
    if (!wire.ok())
        return fail(wire.take_failure());
    return std::move(writer).into_bytes();
}

} // namespace realm

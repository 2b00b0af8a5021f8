/*
 * Writes the header that starts a record, and formats a header's slot for traces.
 */
#include "core/games/sc2/native/routing.h"

#include "core/trace.h"

namespace sc2 {

std::string RoutingHeader::slot_text() const
{
    return trace::optional_text(service_slot);
}

} // namespace sc2

namespace sc2::native {

CoreResult<bsn::BitWriter> write_routing_header(Route route)
{
    bsn::BitWriter writer;
    TRY(writer.write_bits(route.command, RoutingHeader::command_bits));
    // Announces the service slot; `read_routing_header` takes a 0 here to mean that none follows.
    TRY(writer.write_bits(1, 1));
    TRY(writer.write_bits(route.service, RoutingHeader::service_bits));
    return writer;
}

} // namespace sc2::native

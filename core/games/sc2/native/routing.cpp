#include "core/games/sc2/native/routing.h"

namespace sc2 {

std::string RoutingHeader::slot_text() const
{
    return service_slot ? fmt::format("Some({})", *service_slot) : "None";
}

} // namespace sc2

namespace sc2::native {

CoreResult<RoutingHeader> read_routing_header(bsn::BitReader& reader)
{
    RoutingHeader header;
    header.command_id = static_cast<std::uint8_t>(TRY(reader.read_bits(RoutingHeader::command_bits)));
    if (TRY(reader.read_bits(1)) != 0)
        header.service_slot = static_cast<std::uint8_t>(TRY(reader.read_bits(RoutingHeader::service_bits)));
    return header;
}

CoreResult<bsn::BitWriter> write_routing_header(Route route)
{
    bsn::BitWriter writer;
    TRY(writer.write_bits(route.command, RoutingHeader::command_bits));
    TRY(writer.write_bits(1, 1));
    TRY(writer.write_bits(route.service, RoutingHeader::service_bits));
    return writer;
}

} // namespace sc2::native

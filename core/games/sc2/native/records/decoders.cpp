#include "core/games/sc2/native/records/decoders.h"

#include "core/games/sc2/native/records/layouts/routes.h"
#include "core/games/sc2/native/records/reading/reading.h"

namespace sc2 {
namespace {

using layout::NoTrace;
using layout::TraceSink;

template <typename Sink>
using ReadingWire = layout::Wire<layout::Reading, Sink>;

template <typename Sink>
constexpr auto const& routes = layout::typed_routes<ReadingWire<Sink>>;

constexpr std::size_t service_count = 1 << RoutingHeader::service_bits;
constexpr std::size_t command_count = 1 << RoutingHeader::command_bits;

/// By service and command.
constexpr auto decoders = [] {
    std::array<std::array<std::optional<TypedDecoder>, command_count>, service_count> all;
    for (std::uint8_t row = 0; auto const& typed : routes<NoTrace>)
        all[typed.route.service][typed.route.command] = TypedDecoder{row++};
    return all;
}();

template <typename Sink>
CoreResult<NativeRecord> decode(std::size_t row, NativeProtocol const& protocol, TypeId type, bsn::BitReader& reader,
                                Sink& sink)
{
    ReadingWire<Sink> wire(protocol, type, layout::Reading(reader), sink);
    // The layout replaces this with its own type. It is the cheapest to make and to undo.
    CoreResult<NativeRecord> record(tl::in_place, std::in_place_type<CommandResponse>);
    routes<Sink>[row].walk(wire, *record);
    if (!wire.ok()) [[unlikely]]
        record = fail(wire.take_failure());
    return record;
}

} // namespace

CoreResult<NativeRecord> TypedDecoder::live(NativeProtocol const& protocol, TypeId type, bsn::BitReader& reader) const
{
    NoTrace sink;
    return decode(row, protocol, type, reader, sink);
}

CoreResult<inspect::TracedRecord<NativeRecord>> TypedDecoder::traced(NativeProtocol const& protocol, TypeId type,
                                                                     bsn::BitReader& reader) const
{
    TraceSink sink(reader.position());
    auto record = TRY(decode(row, protocol, type, reader, sink));
    return inspect::TracedRecord<NativeRecord>{std::move(record), std::move(sink).finish()};
}

TypedDecoder const* typed_decoder(Route route)
{
    if (route.service >= service_count || route.command >= command_count)
        return nullptr;
    auto const& decoder = decoders[route.service][route.command];
    return decoder ? &*decoder : nullptr;
}

} // namespace sc2

/*
 * Connects routes to the typed layouts and runs them in reading mode. `typed_decoder` maps a route
 * to a row number, and `fill` and `traced` use that row to start the same walk with a different
 * sink.
 */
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

constexpr auto decoders = [] {
    RouteTable<TypedDecoder> all;
    // Rows are numbered in the order of the typed routes. The number found with `NoTrace` also
    // indexes the `TraceSink` instance, so both must list the routes in the same order.
    for (std::uint8_t row = 0; auto const& typed : routes<NoTrace>)
        all.set(typed.route, {row++});
    return all;
}();

template <typename Sink>
CoreResult<> decode(std::size_t row, NativeProtocol const& protocol, TypeId type, bsn::BitReader& reader, Sink& sink,
                    NativeRecord& blank)
{
    ReadingWire<Sink> wire(protocol, type, layout::Reading(reader), sink);
    routes<Sink>[row].walk(wire, blank);
    // The walk returns nothing; a failure is kept in the wire and collected here.
    if (!wire.ok()) [[unlikely]]
        return fail(wire.take_failure());
    return {};
}

} // namespace

CoreResult<> TypedDecoder::fill(NativeRecord& blank, NativeProtocol const& protocol, TypeId type,
                                bsn::BitReader& reader) const
{
    NoTrace sink;
    return decode(row, protocol, type, reader, sink, blank);
}

CoreResult<inspect::TracedRecord<NativeRecord>> TypedDecoder::traced(NativeProtocol const& protocol, TypeId type,
                                                                     bsn::BitReader& reader) const
{
    TraceSink sink({reader.position(), reader.bit_limit()});
    NativeRecord record;
    // A failure after the sink has enough fields is the intended early stop, so the part read so
    // far is returned with its trace. Any other failure is reported.
    if (auto outcome = decode(row, protocol, type, reader, sink, record); !outcome && !sink.has_enough())
        return fail(std::move(outcome).error());
    return inspect::TracedRecord<NativeRecord>{std::move(record), std::move(sink).finish()};
}

TypedDecoder const* typed_decoder(Route route)
{
    return decoders.find(route);
}

} // namespace sc2

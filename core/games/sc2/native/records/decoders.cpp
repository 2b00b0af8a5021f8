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
    std::array<TypedDecoder, routes<NoTrace>.size()> all;
    for (std::size_t row = 0; row < all.size(); ++row)
        all[row].row = row;
    return all;
}();

template <typename Sink>
CoreResult<NativeRecord> decode(std::size_t row, NativeProtocol const& protocol, TypeId type, bsn::BitReader& reader,
                                Sink& sink)
{
    ReadingWire<Sink> wire(protocol, type, layout::Reading(reader), sink);
    CoreResult<NativeRecord> record;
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
    for (auto const& decoder : decoders) {
        if (routes<NoTrace>[decoder.row].route == route)
            return &decoder;
    }
    return nullptr;
}

} // namespace sc2

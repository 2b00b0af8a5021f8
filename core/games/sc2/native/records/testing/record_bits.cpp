/*
 * Writes records as packed bits for tests and runs the live and the traced decoder over the same
 * bits. The writing methods append at `size_` and return the builder, so that calls chain in wire
 * order. `bytes_` has just enough bytes for `size_` bits, and the unused bits of its last byte are
 * zero.
 */
#include "core/games/sc2/native/records/testing/record_bits.h"

#include "core/games/sc2/native/records/decoders.h"
#include "system/testing/results.h"

#include <algorithm>

namespace sc2::testing {

RecordBits::RecordBits(unsigned service, unsigned command)
{
    bits(6, command).bits(1, 1).bits(4, service);
}

void RecordBits::push(bool bit)
{
    if (size_ % 8 == 0)
        bytes_.push_back(0);
    bytes_.back() |= bit << size_++ % 8;
}

RecordBits& RecordBits::bits(unsigned width, std::uint64_t value)
{
    // The value is split at byte boundaries, most significant piece first. Each piece starts with its lowest bit.
    while (width > 0) {
        // After 7 bits, `bits(4, 5)` puts its top bit, 0, at the end of the first byte and its low
        // three bits, 1, 0, 1, at the start of the next.
        auto const piece = std::min<unsigned>(width, 8 - size_ % 8);
        width -= piece;
        for (unsigned bit = 0; bit < piece; ++bit)
            push(value >> (width + bit) & 1);
    }
    return *this;
}

RecordBits& RecordBits::zeros(unsigned width)
{
    size_ += width;
    bytes_.resize(bsn::bytes_for_bits(size_));
    return *this;
}

RecordBits& RecordBits::bytes(ByteView bytes)
{
    // Skips the rest of a started byte, which stays zero. An empty argument therefore only aligns.
    append(bytes_, bytes);
    size_ = 8 * bytes_.size();
    return *this;
}

RecordBits& RecordBits::text(unsigned length_width, std::string_view text)
{
    return bits(length_width, text.size()).bytes(as_bytes(text));
}

RecordBits& RecordBits::toon_name(std::string_view name)
{
    // The length is sent less two, so "Mira" goes out as 2. A name needs at least two bytes.
    return bits(7, name.size() - 2).bytes(as_bytes(name));
}

RecordBits& RecordBits::times(std::size_t count, std::function<void(RecordBits&)> const& write)
{
    while (count-- > 0)
        write(*this);
    return *this;
}

std::string repeated(std::string_view text, std::size_t count)
{
    std::string all;
    while (count-- > 0)
        all += text;
    return all;
}

bool BothDecodings::agree() const
{
    if (live && traced)
        return *live == traced->record && live_end == traced_end;
    return !live && !traced && live.error() == traced.error();
}

BothDecodings decode_both_ways(ByteView bytes, std::optional<std::uint64_t> bit_count)
{
    auto const& protocol = NativeProtocol::builtin();
    auto live_reader = must(bsn::BitReader::create(bytes, bit_count, 0));
    auto const route = must(native::read_routing_header(live_reader)).route().value();
    // Copied behind the header, so that both decoders start at the same bit.
    auto traced_reader = live_reader;
    auto const type = must(protocol.record_type_for_route(route));
    auto const* decoder = typed_decoder(route);
    if (!decoder)
        throw std::invalid_argument("the route has no typed decoder");
    NativeRecord record;
    auto live = decoder->fill(record, protocol, type, live_reader).map([&] { return std::move(record); });
    // Braces evaluate from left to right, so the traced decoder has run by the time the position
    // of its reader is taken.
    return {std::move(live), decoder->traced(protocol, type, traced_reader), live_reader.position(),
            traced_reader.position()};
}

} // namespace sc2::testing

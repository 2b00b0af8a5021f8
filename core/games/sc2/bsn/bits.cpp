#include "core/games/sc2/bsn/bits.h"

#include <algorithm>
#include <limits>

namespace sc2::bsn {
namespace {

constexpr auto largest_u64 = std::numeric_limits<std::uint64_t>::max();
constexpr auto too_wide_text = "integer fields wider than 64 bits are unsupported";
constexpr auto outside_buffer_text = "bit count is outside the supplied buffer";

} // namespace

CoreResult<BitReader> BitReader::create(ByteView bytes, std::optional<std::uint64_t> bit_count, std::uint64_t start)
{
    BitReader reader(bytes);
    if (bit_count > reader.bit_limit_)
        return fail(CoreError::BsnWire, outside_buffer_text);
    reader.bit_limit_ = bit_count.value_or(reader.bit_limit_);
    TRY(reader.seek(start));
    return reader;
}

CoreResult<> BitReader::seek(std::uint64_t position)
{
    if (position > bit_limit_)
        return fail(CoreError::IncompleteFrame, "seek to bit {}, only {} buffered", position, bit_limit_);
    position_ = position;
    return {};
}

CoreResult<Bytes> BitReader::read_byte_aligned(std::uint64_t length, bool skip_filler)
{
    if (skip_filler || position_ % 8 == 0) {
        auto const view = TRY(view_byte_aligned(length));
        return to_bytes(view);
    }
    if (length > largest_u64 / 8)
        return fail(bytes_refusal(length));
    return read_bit_vector(8 * length);
}

CoreResult<Bytes> BitReader::read_bit_vector(std::uint64_t count)
{
    Bytes bits(bytes_for_bits(std::min(count, remaining())));
    for (std::uint64_t i = 0; i < count; ++i) {
        if (TRY(read_bits(1)) != 0)
            bits[i / 8] |= 1u << i % 8;
    }
    return bits;
}

CoreError BitReader::integer_refusal(std::uint64_t width) const
{
    if (width > widest_integer_bits)
        return {CoreError::BsnWire, too_wide_text};
    return shortage(width);
}

CoreError BitReader::bytes_refusal(std::uint64_t length) const
{
    if (length > largest_u64 - position_ / 8)
        return {CoreError::BsnWire, "byte count overflows"};
    return shortage(Int128{8} * length);
}

CoreError BitReader::shortage(Int128 needed_bits) const
{
    return {CoreError::IncompleteFrame,
            fmt::format("need {} bits at position {}, only {} remain", needed_bits, position_, remaining())};
}

CoreResult<> BitWriter::write_bits(std::uint64_t value, std::uint64_t width)
{
    if (width > widest_integer_bits)
        return fail(CoreError::BsnWire, too_wide_text);
    if (width < widest_integer_bits && value >> width != 0)
        return fail(CoreError::BsnWire, "value {} does not fit in {} bits", value, width);

    bytes_.resize(bytes_for_bits(position_ + width));
    while (width > 0) {
        auto const offset = position_ % 8;
        auto const piece_width = std::min(8 - offset, width);
        width -= piece_width;
        bytes_[position_ / 8] |= (value >> width & ((1u << piece_width) - 1)) << offset;
        position_ += piece_width;
    }
    return {};
}

CoreResult<> BitWriter::write_bit_slice(ByteView bytes, std::optional<std::uint64_t> bit_count)
{
    if (bit_count > 8 * bytes.size())
        return fail(CoreError::BsnWire, outside_buffer_text);
    append_slice(bytes, bit_count.value_or(8 * bytes.size()));
    return {};
}

void BitWriter::write_byte_aligned(ByteView bytes, bool pad_first)
{
    if (pad_first)
        pad_to_byte();
    if (position_ % 8 != 0)
        return append_slice(bytes, 8 * bytes.size());
    append(bytes_, bytes);
    position_ += 8 * bytes.size();
}

std::uint64_t BitWriter::pad_to_byte()
{
    auto const added = bits_to_byte_boundary(position_);
    position_ += added;
    return added;
}

void BitWriter::append_slice(ByteView bytes, std::uint64_t bit_count)
{
    bytes_.resize(bytes_for_bits(position_ + bit_count));
    for (std::uint64_t i = 0; i < bit_count; ++i, ++position_)
        bytes_[position_ / 8] |= (bytes[i / 8] >> i % 8 & 1) << position_ % 8;
}

CoreResult<Int128> read_ranged_integer(BitReader& reader, BsnRange const& range)
{
    auto value = range.minimum;
    if (range.encoding == BsnRange::Encoding::BitWidth)
        value += TRY(reader.read_bits(range.width));
    if (value > range.maximum)
        return fail(CoreError::BsnWire, "decoded value {} exceeds BSN range maximum {}", value, range.maximum);
    return value;
}

CoreResult<std::uint64_t> read_ranged_length(BitReader& reader, BsnRange const& range)
{
    auto const length = TRY(read_ranged_integer(reader, range));
    if (length < 0 || length > largest_u64)
        return fail(CoreError::BsnWire, "decoded BSN length does not fit this platform");
    return static_cast<std::uint64_t>(length);
}

CoreResult<> write_ranged_integer(BitWriter& writer, BsnRange const& range, Int128 value)
{
    if (value < range.minimum || value > range.maximum)
        return fail(CoreError::BsnWire, "value {} is outside BSN range [{}, {}]", value, range.minimum, range.maximum);

    auto const offset = value - range.minimum;
    if (range.encoding == BsnRange::Encoding::Fixed) {
        if (offset != 0)
            return fail(CoreError::BsnWire, "fixed BSN range received a different value");
        return {};
    }
    if (offset > largest_u64)
        return fail(CoreError::BsnWire, "ranged BSN value exceeds 64 bits");
    return writer.write_bits(static_cast<std::uint64_t>(offset), range.width);
}

} // namespace sc2::bsn

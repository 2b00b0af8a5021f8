#pragma once
#include "core/error.h"
#include "system/bytes.h"

#include <cstdint>
#include <optional>

// Bit p of a record is bit p % 8 of byte p / 8, counted from the least significant end. An integer is split at the byte
// boundaries, and its most significant piece comes first. Byte strings and bit arrays keep their own bit order.

namespace sc2 {

/// The numeric range of an integer, a length or a choice tag. A value is sent as its distance from the minimum.
struct BsnRange {
    enum class Encoding { Fixed, BitWidth };

    Encoding encoding = Encoding::BitWidth;
    std::uint64_t width = 0;
    Int128 minimum = 0;
    Int128 maximum = 0;

    bool operator==(BsnRange const&) const = default;
};

} // namespace sc2

namespace sc2::bsn {

constexpr std::uint64_t widest_integer_bits = 64;

constexpr std::uint64_t bytes_for_bits(std::uint64_t bits)
{
    return bits / 8 + (bits % 8 != 0 ? 1 : 0);
}

constexpr std::uint64_t bits_to_byte_boundary(std::uint64_t position)
{
    return (8 - position % 8) % 8;
}

/// Reads received bytes bit by bit, without owning them. Running out of bits is always `IncompleteFrame`.
class BitReader {
public:
    explicit BitReader(ByteView bytes) : bytes_(bytes), bit_limit_(8 * bytes.size()) {}

    /// A reader for the first `bit_count` bits (all, if absent) that starts at bit `start`.
    static CoreResult<BitReader> create(ByteView, std::optional<std::uint64_t> bit_count, std::uint64_t start);

    ByteView bytes() const { return bytes_; }
    std::uint64_t bit_limit() const { return bit_limit_; }
    std::uint64_t position() const { return position_; }
    std::uint64_t remaining() const { return bit_limit_ - position_; }

    CoreResult<> seek(std::uint64_t position);

    CoreResult<std::uint64_t> read_bits(std::uint64_t width)
    {
        if (width > widest_integer_bits || width > remaining()) [[unlikely]]
            return fail(integer_refusal(width));
        return take_bits(width);
    }

    /// Skips the filler up to the next byte boundary and returns a view of the following `length` bytes.
    CoreResult<ByteView> view_byte_aligned(std::uint64_t length)
    {
        TRY(read_bits(bits_to_byte_boundary(position_)));
        if (length > remaining() / 8) [[unlikely]]
            return fail(bytes_refusal(length));
        auto const view = bytes_.subspan(position_ / 8, length);
        position_ += 8 * length;
        return view;
    }

    CoreResult<Bytes> read_byte_aligned(std::uint64_t length, bool skip_filler = true);
    CoreResult<Bytes> read_bit_vector(std::uint64_t count);

private:
    std::uint64_t take_bits(std::uint64_t width)
    {
        if (width == 0)
            return 0;
        auto const* byte = bytes_.data() + position_ / 8;
        auto const offset = position_ % 8;
        position_ += width;

        std::uint64_t value = *byte++ >> offset;
        if (width <= 8 - offset)
            return value & ((1u << width) - 1);
        for (width -= 8 - offset; width >= 8; width -= 8)
            value = value << 8 | *byte++;
        return width == 0 ? value : value << width | (*byte & ((1u << width) - 1));
    }

    [[gnu::cold]] CoreError integer_refusal(std::uint64_t width) const;
    [[gnu::cold]] CoreError bytes_refusal(std::uint64_t length) const;
    CoreError shortage(Int128 needed_bits) const;

    ByteView bytes_;
    std::uint64_t bit_limit_;
    std::uint64_t position_ = 0;
};

/// Builds a record bit by bit. Every bit after the position is zero.
class BitWriter {
public:
    std::uint64_t position() const { return position_; }
    ByteView bytes() const { return bytes_; }

    /// The record so far, filled up with zero bits to a whole byte.
    Bytes into_bytes() && { return std::move(bytes_); }

    CoreResult<> write_bits(std::uint64_t value, std::uint64_t width);
    CoreResult<> write_bit_slice(ByteView, std::optional<std::uint64_t> bit_count = std::nullopt);
    void write_byte_aligned(ByteView, bool pad_first = true);

    /// Returns the number of zero bits added.
    std::uint64_t pad_to_byte();

private:
    void append_slice(ByteView, std::uint64_t bit_count);

    Bytes bytes_;
    std::uint64_t position_ = 0;
};

CoreResult<Int128> read_ranged_integer(BitReader&, BsnRange const&);
CoreResult<std::uint64_t> read_ranged_length(BitReader&, BsnRange const&);
CoreResult<> write_ranged_integer(BitWriter&, BsnRange const&, Int128 value);

} // namespace sc2::bsn

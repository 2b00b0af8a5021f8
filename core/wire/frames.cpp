#include "core/wire/frames.h"

#include <array>
#include <cstring>
#include <limits>

namespace wire::frames {
namespace {

// The first byte
constexpr std::uint8_t fin_bit = 0x80;
constexpr std::uint8_t reserved_bits = 0x70;
constexpr std::uint8_t opcode_bits = 0x0f;

// The second byte
constexpr std::uint8_t mask_bit = 0x80;
constexpr std::uint8_t length_bits = 0x7f;
constexpr std::uint8_t longest_short_payload = 125;
constexpr std::uint8_t two_length_bytes_follow = 126;
constexpr std::uint8_t eight_length_bytes_follow = 127;

constexpr std::size_t key_size = sizeof(MaskingKey);

bool is_control(Opcode opcode)
{
    return opcode >= Opcode::Close;
}

/// Masks or unmasks a payload, in blocks for which the compiler can use vector instructions.
void apply_mask(std::span<std::uint8_t> payload, ByteView key)
{
    using Block = std::array<std::uint8_t, 32>;
    Block pattern;
    for (std::size_t at = 0; at < pattern.size(); at += key_size)
        std::memcpy(&pattern[at], key.data(), key_size);

    for (; payload.size() >= pattern.size(); payload = payload.subspan(pattern.size()))
        for (std::size_t i = 0; i < pattern.size(); ++i)
            payload[i] ^= pattern[i];
    for (std::size_t i = 0; i < payload.size(); ++i)
        payload[i] ^= pattern[i];
}

void append_length(Bytes& out, std::uint8_t mask_flag, std::size_t length)
{
    if (length <= longest_short_payload) {
        out.push_back(static_cast<std::uint8_t>(mask_flag | length));
    } else if (length <= std::numeric_limits<std::uint16_t>::max()) {
        out.push_back(mask_flag | two_length_bytes_follow);
        append_big_endian(out, static_cast<std::uint16_t>(length));
    } else {
        out.push_back(mask_flag | eight_length_bytes_follow);
        append_big_endian(out, std::uint64_t{length});
    }
}

std::size_t count_length_bytes(std::uint8_t short_length)
{
    switch (short_length) {
    case two_length_bytes_follow: return 2;
    case eight_length_bytes_follow: return 8;
    default: return 0;
    }
}

} // namespace

CoreResult<> encode_frame(Bytes& out, ByteView payload, Opcode opcode, std::optional<MaskingKey> key)
{
    if (is_control(opcode) && payload.size() > longest_short_payload)
        return fail(CoreError::Transport, "control frames may carry {} bytes at most", longest_short_payload);

    out.push_back(fin_bit | static_cast<std::uint8_t>(opcode));
    append_length(out, key ? mask_bit : 0, payload.size());
    if (key)
        append_little_endian(out, *key);
    append(out, payload);
    if (key.value_or(0) != 0) {
        auto const keyed = std::span(out).last(key_size + payload.size());
        apply_mask(keyed.subspan(key_size), keyed.first(key_size));
    }
    return {};
}

CoreResult<std::optional<DecodedFrame>> decode_frame(std::span<std::uint8_t> buffer)
{
    if (buffer.size() < 2)
        return std::nullopt;
    if (buffer[0] & reserved_bits)
        return fail(CoreError::Transport, "reserved frame bits are set");
    DecodedFrame frame{
        .fin = (buffer[0] & fin_bit) != 0,
        .masked = (buffer[1] & mask_bit) != 0,
        .opcode = static_cast<Opcode>(buffer[0] & opcode_bits),
    };

    std::uint64_t length = buffer[1] & length_bits;
    auto rest = buffer.subspan(2);
    if (auto const length_bytes = count_length_bytes(buffer[1] & length_bits)) {
        if (rest.size() < length_bytes)
            return std::nullopt;
        length = read_big_endian<std::uint64_t>(rest.first(length_bytes));
        rest = rest.subspan(length_bytes);
    }
    if (length >> 63)
        return fail(CoreError::Transport, "invalid 64-bit payload length");
    if (is_control(frame.opcode) && (!frame.fin || length > longest_short_payload))
        return fail(CoreError::Transport, "invalid control frame");
    if (length > payload_limit)
        return fail(CoreError::Transport, "frame of {} bytes exceeds the limit of {}", length, payload_limit);

    auto const key_bytes = frame.masked ? key_size : 0;
    if (rest.size() < key_bytes + length)
        return std::nullopt;
    auto const payload = rest.subspan(key_bytes, length);
    if (frame.masked)
        apply_mask(payload, rest.first(key_size));
    frame.payload = payload;
    frame.size = buffer.size() - rest.size() + key_bytes + length;
    return frame;
}

} // namespace wire::frames

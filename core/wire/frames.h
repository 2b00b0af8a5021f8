#pragma once
#include "core/error.h"
#include "system/bytes.h"

#include <cstdint>
#include <optional>

/// The base framing of RFC 6455.
namespace wire::frames {

enum class Opcode : std::uint8_t { Continuation = 0, Text = 1, Binary = 2, Close = 8, Ping = 9, Pong = 10 };

/// Of a frame, and of a message joined from several.
constexpr std::size_t payload_limit = 16 << 20;

/// Its low byte is the first on the wire.
using MaskingKey = std::uint32_t;

/// Adds one final frame to `out`. Only a server leaves the key out.
CoreResult<> encode_frame(Bytes& out, ByteView payload, Opcode, std::optional<MaskingKey>);

struct DecodedFrame {
    /// Unmasked, and still in the buffer.
    ByteView payload;
    bool fin = true;
    bool masked = false;
    Opcode opcode = Opcode::Binary;
    /// Of the whole frame.
    std::size_t size = 0;
};

/// The frame at the start of `buffer`, or nothing while some of it has yet to arrive. Unmasks it where it lies.
CoreResult<std::optional<DecodedFrame>> decode_frame(std::span<std::uint8_t> buffer);

} // namespace wire::frames

#pragma once
#include "core/error.h"
#include "system/bytes.h"

#include <cstdint>
#include <optional>

/// The base framing of RFC 6455.
namespace wire::frames {

enum class Opcode : std::uint8_t { Continuation = 0, Text = 1, Binary = 2, Close = 8, Ping = 9, Pong = 10 };

/// The limit for a frame, and for a message joined from several frames.
constexpr std::size_t payload_limit = 16 << 20;

/// The low byte is sent first.
using MaskingKey = std::uint32_t;

/// Appends one final frame to `out`. Only a server sends frames without a key.
CoreResult<> encode_frame(Bytes& out, ByteView payload, Opcode, std::optional<MaskingKey>);

struct DecodedFrame {
    /// Unmasked; points into the buffer.
    ByteView payload;
    bool fin = true;
    bool masked = false;
    Opcode opcode = Opcode::Binary;
    /// The size of the whole frame.
    std::size_t size = 0;
};

/// Decodes the frame at the start of `buffer` and unmasks it in place. Returns nothing while the frame is incomplete.
CoreResult<std::optional<DecodedFrame>> decode_frame(std::span<std::uint8_t> buffer);

} // namespace wire::frames

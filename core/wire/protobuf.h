#pragma once

#include "core/error.h"
#include "system/bytes.h"

/// Protobuf messages field by field, without a schema.
namespace proto {

enum class WireType : std::uint8_t { Varint = 0, Fixed64 = 1, Bytes = 2, Fixed32 = 5 };

struct Field {
    std::uint32_t number = 0;
    WireType type = WireType::Varint;
    std::uint64_t value = 0; ///< Set for the three number types.
    ByteView bytes;          ///< Set for `Bytes`: a view into the message.
};

/// A cursor over one message, which it borrows. Every fault is a `ClassicWire` error.
class FieldReader {
public:
    explicit FieldReader(ByteView message) : message_(message) {}

    CoreResult<std::uint64_t> read_varint();

    /// Returns nothing at the end of the message, and on every call after an error.
    CoreResult<std::optional<Field>> next_field();

    std::size_t offset() const { return offset_; }

private:
    CoreResult<Field> read_field();
    std::optional<ByteView> take(std::uint64_t count);

    ByteView message_;
    std::size_t offset_ = 0;
    bool finished_ = false;
};

/// The first field with this number. Absent if it has another type, or if the message is malformed before it.
std::optional<ByteView> find_bytes_field(ByteView message, std::uint32_t number);
std::optional<std::uint64_t> find_varint_field(ByteView message, std::uint32_t number);

/// One text for each field, for diagnostic lines. "<malformed>" marks where the parser had to stop.
std::vector<std::string> describe_fields(ByteView message);

// The writers add to `Bytes`, or to a `SecretBuffer` when the message holds a secret.

template <class Buffer>
void append_varint(Buffer& out, std::uint64_t value)
{
    for (; value >= 0x80; value >>= 7)
        out.push_back(static_cast<std::uint8_t>(value | 0x80));
    out.push_back(static_cast<std::uint8_t>(value));
}

template <class Buffer>
void append_key(Buffer& out, std::uint32_t number, WireType type)
{
    append_varint(out, std::uint64_t{number} << 3 | static_cast<std::uint8_t>(type));
}

template <class Buffer>
void put_varint(Buffer& out, std::uint32_t number, std::uint64_t value)
{
    append_key(out, number, WireType::Varint);
    append_varint(out, value);
}

template <class Buffer>
void put_bytes(Buffer& out, std::uint32_t number, ByteView bytes)
{
    append_key(out, number, WireType::Bytes);
    append_varint(out, bytes.size());
    append(out, bytes);
}

template <class Buffer>
void put_fixed32(Buffer& out, std::uint32_t number, std::uint32_t value)
{
    append_key(out, number, WireType::Fixed32);
    append_little_endian(out, value);
}

template <class Buffer>
void put_fixed64(Buffer& out, std::uint32_t number, std::uint64_t value)
{
    append_key(out, number, WireType::Fixed64);
    append_little_endian(out, value);
}

} // namespace proto

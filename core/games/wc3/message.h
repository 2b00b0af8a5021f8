#pragma once
#include "core/wire/protobuf.h"
#include "system/secret.h"

namespace wc3 {

/// Builds a message in memory that is wiped when freed: `Message().bytes(1, id).bytes(2, Message().text(1, "hi"))`.
class Message {
public:
    Message& number(std::uint32_t field, std::uint64_t value)
    {
        proto::put_varint(bytes_, field, value);
        return *this;
    }

    Message& bytes(std::uint32_t field, ByteView value)
    {
        proto::put_bytes(bytes_, field, value);
        return *this;
    }

    Message& text(std::uint32_t field, std::string_view value) { return bytes(field, as_bytes(value)); }

    operator ByteView() const { return bytes_; }

private:
    SecretBuffer bytes_;
};

} // namespace wc3

#pragma once
#include "core/classic/methods.h"
#include "core/error.h"
#include "system/secret.h"

#include <optional>

namespace classic {

constexpr std::uint32_t classic_routing_id = 0x968224F1;

struct ClassicHeader {
    Method method;
    /// A reply repeats the token of its request.
    std::uint32_t token = 0;
    std::optional<std::uint32_t> routing_id = {};
    std::optional<std::uint32_t> body_size = {};
    std::optional<std::uint64_t> status = {};
    std::optional<bool> is_response = {};
    std::optional<Bytes> request_tag = {};
    /// All other fields, which are encoded last.
    Bytes unknown_fields = {};

    static ClassicHeader request(Method, std::uint32_t token);
    /// The header of the reply to this request.
    ClassicHeader reply() const;
    bool answers_a_request() const { return is_response.value_or(false); }

    static CoreResult<ClassicHeader> decode(ByteView);
    Bytes encode() const;

    bool operator==(ClassicHeader const&) const = default;
};

/// One WebSocket message: the header's length in two bytes, the header, the body. Any body may hold a secret.
struct ClassicFrame {
    ClassicHeader header;
    SecretBuffer body;

    /// Sets `body_size` in the header.
    static CoreResult<SecretBuffer> encode(ClassicHeader, ByteView body);
    static CoreResult<ClassicFrame> decode(ByteView);
};

} // namespace classic

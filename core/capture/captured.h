#pragma once
#include "core/bgs/header.h"
#include "core/capture/direction.h"
#include "core/games/sc2/native/routing.h"
#include "system/bytes.h"
#include "system/http/message.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

namespace inspect {

using RpcIdentity = bgs::Method;

/// The bytes [start, end) of a message.
struct ByteRange {
    std::size_t start = 0;
    std::size_t end = 0;

    bool operator==(ByteRange const&) const = default;
};

inline bool is_response(bgs::Header const& header)
{
    return header.answers_a_request() || header.is_response.value_or(false);
}

/// One record of the StarCraft II native protocol.
struct NativeCapture {
    /// Without the transport's protection, and with filler in the place of secrets.
    Bytes bytes;
    sc2::RoutingHeader routing;
    /// Exact for a received record, whole bytes for a sent one.
    std::uint64_t bit_length = 0;
    Direction direction = Direction::Incoming;
};

/// One message of the front door's RPC.
struct BgsCapture {
    /// Absent when the message does not decode.
    std::optional<bgs::Header> header;
    /// As on the wire, but with filler in the place of secrets.
    Bytes bytes;
    /// What is wrong with the message.
    std::optional<std::string> note;
    /// The called procedure; for a response, that of its request.
    std::optional<RpcIdentity> rpc_identity;
    Direction direction = Direction::Incoming;
    /// Where the filler is, in ascending order.
    std::vector<ByteRange> blanked;
};

/// An HTTP request, or a response with the method and target of its request.
struct HttpCapture {
    std::string method;
    std::string target;
    http::Headers headers;
    Bytes body;
    std::optional<std::uint16_t> status;
    Direction direction = Direction::Incoming;
};

using CapturedTraffic = std::variant<NativeCapture, BgsCapture, HttpCapture>;

struct CapturedRecord {
    /// Shared with every viewer, since it may be large.
    std::shared_ptr<CapturedTraffic const> traffic;
    /// Counts up from 0 and is never used twice.
    std::uint64_t sequence = 0;
    /// Unix time.
    std::uint64_t captured_at_ms = 0;
    /// Memory use in bytes.
    std::size_t size = 0;
};

} // namespace inspect

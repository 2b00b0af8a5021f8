#pragma once
#include "core/capture/captured.h"

#include <string_view>

namespace sc2 {
class NativeProtocol;
}

/// The transports pass their traffic to these functions, which add it to `capture_store()`. Any thread may call them,
/// and none can fail.
namespace inspect {

void capture_http_request(std::string_view method, std::string_view target, http::Headers, ByteView body);
void capture_http_response(std::string_view method, std::string_view target, std::uint16_t status, http::Headers,
                           ByteView body);

/// `message` is the whole RPC message, which ends with the body.
void capture_bgs_message(Direction, bgs::Header const&, std::size_t body_length, ByteView message);
/// Keeps the first `header_end` bytes and blanks the rest, where secrets may be anywhere.
void capture_malformed_bgs_message(ByteView message, std::size_t header_end, std::string error);

void capture_native_record(sc2::NativeProtocol const&, Direction, sc2::RoutingHeader, ByteView record,
                           std::uint64_t bit_length);

/// Replaces credentials by "<redacted>", and values that aren't plain text by "<binary>".
http::Headers redact_headers(http::Headers);

} // namespace inspect

#pragma once
#include "core/capture/captured.h"

#include <string_view>

namespace sc2 {
class NativeProtocol;
}

/// Where the transports hand in what they send and receive. All work on the process's store, from any thread, and none
/// can fail.
namespace inspect {

void capture_http_request(std::string_view method, std::string_view target, http::Headers, ByteView body);
void capture_http_response(std::string_view method, std::string_view target, std::uint16_t status, http::Headers,
                           ByteView body);

/// `message` is the whole of it, of which the body is the end.
void capture_bgs_message(Direction, bgs::Header const&, std::size_t body_length, ByteView message);
/// Keeps the first `header_end` bytes. Nobody can tell where the rest has its secrets, so only its length is kept.
void capture_malformed_bgs_message(ByteView message, std::size_t header_end, std::string error);

void capture_native_record(sc2::NativeProtocol const&, Direction, sc2::RoutingHeader, ByteView record,
                           std::uint64_t bit_length);

/// With "<redacted>" for the values that carry credentials, and "<binary>" for those that are no plain text.
http::Headers redact_headers(http::Headers);

} // namespace inspect

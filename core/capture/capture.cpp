/*
 * Copies the traffic of the HTTP, RPC and native transports into records for the process-wide
 * store. HTTP headers, malformed RPC messages and native records lose their secrets here, before
 * the push, since readers of the store see whatever it holds. Well-formed RPC messages go to the
 * store unblanked, because the store remembers the requests that tell which parts of a response
 * are secret.
 */
#include "core/capture/capture.h"

#include "core/capture/bgs_secrets.h"
#include "core/capture/capture_store.h"
#include "core/capture/native_secrets.h"
#include "system/strings.h"

#include <algorithm>

namespace inspect {
namespace {

constexpr std::string_view sensitive_headers[] = {"cookie", "x-api-key", "set-cookie", "authorization",
                                                  "proxy-authorization"};

bool is_sensitive(std::string_view name)
{
    return std::ranges::any_of(sensitive_headers,
                               [&](auto sensitive) { return strings::equal_ignoring_ascii_case(name, sensitive); });
}

// An empty value passes. Bytes from 0x80 up fail whether `char` is signed or not, so UTF-8 text
// beyond ASCII counts as binary.
bool is_plain_text(std::string_view value)
{
    return std::ranges::all_of(value, [](char c) { return (c >= ' ' && c <= '~') || c == '\t'; });
}

// The status also decides the direction: requests pass none and become outgoing, responses have
// one and become incoming.
void capture_http_message(std::string_view method, std::string_view target, std::optional<std::uint16_t> status,
                          http::Headers headers, ByteView body)
{
    capture_store().push(HttpCapture{
        .method = std::string(method),
        .target = std::string(target),
        .headers = redact_headers(std::move(headers)),
        .body = to_bytes(body),
        .status = status,
        .direction = status ? Direction::Incoming : Direction::Outgoing,
    });
}

} // namespace

void capture_http_request(std::string_view method, std::string_view target, http::Headers headers, ByteView body)
{
    capture_http_message(method, target, std::nullopt, std::move(headers), body);
}

void capture_http_response(std::string_view method, std::string_view target, std::uint16_t status,
                           http::Headers headers, ByteView body)
{
    capture_http_message(method, target, status, std::move(headers), body);
}

void capture_bgs_message(Direction direction, bgs::Header const& header, std::size_t body_length, ByteView message)
{
    capture_store().push_bgs_message(direction, header, body_length, message);
}

void capture_malformed_bgs_message(ByteView message, std::size_t header_end, std::string error)
{
    BgsCapture capture{.bytes = to_bytes(message), .note = std::move(error)};
    // `header_end` must not exceed the message's size. With 6 bytes and a `header_end` of 4, the
    // last two are overwritten; if both are equal, nothing is.
    blank(capture, {header_end, message.size()});
    capture_store().push(std::move(capture));
}

void capture_native_record(sc2::NativeProtocol const& protocol, Direction direction, sc2::RoutingHeader header,
                           ByteView record, std::uint64_t bit_length)
{
    auto bytes = to_bytes(record);
    blank_native_secrets(protocol, direction, header, bytes);
    capture_store().push(NativeCapture{std::move(bytes), header, bit_length, direction});
}

http::Headers redact_headers(http::Headers headers)
{
    for (auto& [name, value] : headers) {
        if (is_sensitive(name)) {
            // Assigning the shorter placeholder could leave the end of the old value in the
            // string's buffer, so it is wiped first.
            wipe(value);
            value = "<redacted>";
        } else if (!is_plain_text(value)) {
            value = "<binary>";
        }
    }
    return headers;
}

} // namespace inspect

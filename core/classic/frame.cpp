/*
 * Converts between a message's bytes and its header and body. Decoding collects the 32-bit header
 * fields in a table of optionals, where the last of repeated values wins, and checks for missing
 * ones at the end. Fields it doesn't recognise are written to `unknown_fields`, which encoding
 * appends after the known ones. Both directions compare a stated body size with the real one.
 */
#include "core/classic/frame.h"

#include "core/wire/protobuf.h"
#include "system/strings.h"

#include <array>
#include <utility>

namespace classic {
namespace {

using proto::WireType;

// The first five must stay contiguous from 1, because `decode` uses the number minus 1 as an
// index: the token, field 3, goes into slot 2.
enum FieldNumber : std::uint32_t {
    ServiceId = 1,
    MethodId = 2,
    Token = 3,
    RoutingId = 4,
    BodySize = 5,
    Status = 6,
    IsResponse = 9,
    RequestTag = 12,
};

constexpr std::size_t prefix_size = sizeof(std::uint16_t);

/// Names of the 32-bit fields, which are the ones up to `BodySize`.
constexpr std::array narrow_field_names{"service ID", "method ID", "token", "routing ID", "body size"};
// In the order of the field numbers, so that an index means the same field here and in
// `NarrowFields`.
constexpr std::array required_field_names{"service_id", "method_id", "token"};
using NarrowFields = std::array<std::optional<std::uint32_t>, narrow_field_names.size()>;

// Writes a parsed field back with its own wire type. Narrowing a `Fixed32` loses nothing, as it
// has only 32 bits on the wire.
void put_field(Bytes& out, proto::Field const& field)
{
    switch (field.type) {
    case WireType::Varint: return proto::put_varint(out, field.number, field.value);
    case WireType::Fixed64: return proto::put_fixed64(out, field.number, field.value);
    case WireType::Bytes: return proto::put_bytes(out, field.number, field.bytes);
    case WireType::Fixed32: return proto::put_fixed32(out, field.number, static_cast<std::uint32_t>(field.value));
    }
}

// Presence decides, not the value: a status of 0 is still written, as 30 00.
void put_if_present(Bytes& out, FieldNumber number, auto const& value)
{
    if (value)
        proto::put_varint(out, number, *value);
}

// Names all missing fields in one error. A header with only 08 01 lacks "method_id" and "token".
CoreResult<> require_fields(NarrowFields const& narrow)
{
    std::vector<std::string> missing;
    for (std::size_t i = 0; i < required_field_names.size(); ++i) {
        if (!narrow[i])
            missing.push_back(strings::quoted(required_field_names[i]));
    }
    if (missing.empty())
        return {};
    return fail(CoreError::ClassicWire, "classic header is missing required fields [{}]", strings::join(missing, ", "));
}

// A header without a size passes, since the body is simply the rest of the message.
CoreResult<> check_body_size(ClassicHeader const& header, ByteView body)
{
    if (header.body_size && *header.body_size != body.size())
        return fail(CoreError::ClassicWire, "header body size {} does not match {} bytes", *header.body_size,
                    body.size());
    return {};
}

} // namespace

// The zero status and the false flag are set rather than left absent, so both appear on the wire,
// as 30 00 and 48 00.
ClassicHeader ClassicHeader::request(Method method, std::uint32_t token)
{
    return {.method = method, .token = token, .routing_id = classic_routing_id, .status = 0, .is_response = false};
}

// The status is copied and stays absent if the request has none. The request's tag, body size and
// unknown fields are not carried over.
ClassicHeader ClassicHeader::reply() const
{
    return {.method = method,
            .token = token,
            .routing_id = routing_id.value_or(classic_routing_id),
            .status = status,
            .is_response = true};
}

CoreResult<ClassicHeader> ClassicHeader::decode(ByteView bytes)
{
    ClassicHeader header;
    NarrowFields narrow;
    proto::FieldReader reader(bytes);
    while (auto const field = TRY(reader.next_field())) {
        bool const is_varint = field->type == WireType::Varint;
        // The wire type must match too. Field 4 as bytes, such as 22 01 AA, goes to the unknown
        // fields and leaves the routing ID absent.
        if (is_varint && field->number <= BodySize) {
            if (!std::in_range<std::uint32_t>(field->value))
                return fail(CoreError::ClassicWire, "classic header {} exceeds uint32",
                            narrow_field_names[field->number - 1]);
            narrow[field->number - 1] = static_cast<std::uint32_t>(field->value);
        } else if (is_varint && field->number == Status) {
            header.status = field->value;
        } else if (is_varint && field->number == IsResponse) {
            // Any value but 0 means true, so a 5 is encoded again as 1.
            header.is_response = field->value != 0;
        } else if (field->type == WireType::Bytes && field->number == RequestTag) {
            header.request_tag = to_bytes(field->bytes);
        } else {
            put_field(header.unknown_fields, *field);
        }
    }
    // Must come before the lines below, which dereference the three required fields.
    TRY(require_fields(narrow));
    header.method = {*narrow[ServiceId - 1], *narrow[MethodId - 1]};
    header.token = *narrow[Token - 1];
    header.routing_id = narrow[RoutingId - 1];
    header.body_size = narrow[BodySize - 1];
    return header;
}

Bytes ClassicHeader::encode() const
{
    Bytes out;
    proto::put_varint(out, ServiceId, method.service_id);
    proto::put_varint(out, MethodId, method.method_id);
    proto::put_varint(out, Token, token);
    put_if_present(out, RoutingId, routing_id);
    put_if_present(out, BodySize, body_size);
    put_if_present(out, Status, status);
    put_if_present(out, IsResponse, is_response);
    if (request_tag)
        proto::put_bytes(out, RequestTag, *request_tag);
    append(out, unknown_fields);
    return out;
}

CoreResult<SecretBuffer> ClassicFrame::encode(ClassicHeader header, ByteView body)
{
    if (!std::in_range<std::uint32_t>(body.size()))
        return fail(CoreError::ClassicWire, "RPC body exceeds the uint32 size field");
    // Checked before the size is set, so a wrong size from the caller is an error and not silently
    // replaced.
    TRY(check_body_size(header, body));
    header.body_size = static_cast<std::uint32_t>(body.size());
    auto const head = header.encode();
    if (!std::in_range<std::uint16_t>(head.size()))
        return fail(CoreError::ClassicWire, "encoded RPC header exceeds uint16 length");

    SecretBuffer frame;
    // Reserved in full, so that the buffer need not be reallocated while the parts are appended.
    frame.reserve(prefix_size + head.size() + body.size());
    append_big_endian(frame, static_cast<std::uint16_t>(head.size()));
    append(frame, head);
    append(frame, body);
    return frame;
}

CoreResult<ClassicFrame> ClassicFrame::decode(ByteView frame)
{
    if (frame.size() < prefix_size)
        return fail(CoreError::ClassicWire, "RPC frame is shorter than its two-byte length prefix");
    auto const header_size = read_big_endian<std::uint16_t>(frame.first(prefix_size));
    auto const rest = frame.subspan(prefix_size);
    // `first` and `subspan` below require a size within the span. A header size of 0 passes here
    // but fails for its missing fields.
    if (header_size > rest.size())
        return fail(CoreError::ClassicWire, "RPC header length {} exceeds {} available bytes", header_size,
                    rest.size());
    auto header = TRY(ClassicHeader::decode(rest.first(header_size)));
    auto const body = rest.subspan(header_size);
    TRY(check_body_size(header, body));
    return ClassicFrame{std::move(header), secret_copy(body)};
}

} // namespace classic

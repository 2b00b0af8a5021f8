/*
 * Turns the byte stream of a native connection into records and sends whole records back.
 * `read_record` alternates between `cut_record`, which tries to decode from the start of the
 * transport's buffer, and receiving more bytes. Bytes leave the buffer only when a complete record
 * has been decoded or skipped, so an interrupted read can start over. Headers with a service slot
 * go to the schema's decoder, the others are short command responses. Traces and captures look at
 * the buffered bytes before they are consumed.
 */
#include "core/games/sc2/native/stream.h"

#include "core/capture/capture.h"
#include "core/games/sc2/native/dispatch.h"
#include "core/trace.h"
#include "system/descriptor.h"
#include "system/trace.h"

#include <algorithm>

namespace sc2 {
namespace {

/// Unrequested records from the server, of which only the length is known.
struct IgnoredRecord {
    Route route;
    // Includes the header, because it is consumed from the start of the buffer: 38 is 2 header
    // bytes and 36 more.
    std::size_t byte_length;
};

constexpr IgnoredRecord ignored_records[] = {
    {{service::club, 50}, 38},
    {{service::party, 0}, 18},
};

IgnoredRecord const* ignored_record(RoutingHeader header)
{
    auto const found =
        std::ranges::find_if(ignored_records, [&](auto const& row) { return header.route() == row.route; });
    return found == std::end(ignored_records) ? nullptr : found;
}

// Shorter buffers are decoded again after each receive.
constexpr std::size_t long_record = 64 * 1024;
constexpr Duration longest_gathering = 100ms;

constexpr std::size_t unmapped_trace_bytes = 160;
constexpr std::size_t end_of_stream_trace_bytes = 96;

/// The first buffered bytes, for a trace. Sign-in records may hold proofs or tokens, so only their header is shown.
std::string hex_head(ByteView buffered, std::size_t limit)
{
    bsn::BitReader reader(buffered);
    auto const header = native::read_routing_header(reader);
    // If the header can't be read, fewer than its two bytes are buffered, so the limit doesn't
    // matter.
    if (header && header->service_slot == service::authentication)
        limit = RoutingHeader::byte_length;
    return to_hex(buffered.first(std::min(buffered.size(), limit)));
}

} // namespace

// Keeps only a pointer to the protocol, which must outlive the client.
NativeClient::NativeClient(NativeProtocol const& protocol, std::unique_ptr<net::Stream> stream, Duration timeout,
                           Environment environment)
    : protocol_(&protocol), transport_(std::move(stream)), send_timeout_(timeout), read_timeout_(timeout),
      environment_(std::move(environment))
{}

CoreResult<> NativeClient::send_bytes(ByteView record)
{
    TRY(transport_.send(record, send_timeout_));
    bsn::BitReader reader(record);
    // The record has already been sent, so an unreadable header only means that nothing is
    // captured. The capture gets the caller's plain bytes, and its length in bits includes the
    // fill because the exact end isn't known here.
    if (auto const header = native::read_routing_header(reader))
        inspect::capture_native_record(*protocol_, inspect::Direction::Outgoing, *header, record, 8 * record.size());
    return {};
}

CoreResult<InboundNativeRecord> NativeClient::read_record()
{
    Deadline const deadline(read_timeout_);
    // The flag starts out false and is updated after a receive, so even a timeout of zero allows
    // one receive, and bytes that came at the last moment still get a decoding attempt before the
    // read fails.
    for (bool time_is_up = false;; time_is_up = deadline.remaining() <= 0s) {
        if (auto record = TRY(cut_record()))
            return *std::move(record);
        if (time_is_up)
            return fail(Error::Kind::TimedOut, "no whole native record came in time");

        auto received = transport_.receive(deadline.remaining(), waker_ ? &*waker_ : nullptr);
        if (!received && received.error().is_closed())
            trace_end_of_stream();
        // Returns the error only after the trace above has shown what was left in the buffer.
        TRY(received);
        gather_long_record(deadline.remaining());
    }
}

/// Waits until an incomplete long record has grown by a quarter, because each decoding attempt starts again at the
/// beginning. Waits only briefly, because the record may already be complete.
void NativeClient::gather_long_record(Duration patience)
{
    auto const length = transport_.buffered().size();
    if (length < long_record)
        return;
    Deadline const deadline(std::min(patience, longest_gathering));
    // From 64 KiB this waits for 80 KiB. Growing by a fixed share keeps the total decoding work
    // proportional to the record's length. An error merely ends the wait, so that `cut_record` can
    // first try what has arrived.
    while (transport_.buffered().size() < length + length / 4 && transport_.receive(deadline.remaining())) {
    }
}

CoreResult<> NativeClient::enable_protection(ByteView key_material, ProtectionLabels const& labels)
{
    // Bytes that are already buffered count as protected too, so the last plain record must have
    // been read before this call.
    return transport_.enable_protection(key_material, labels);
}

CoreResult<std::optional<InboundNativeRecord>> NativeClient::cut_record()
{
    // Two bytes hold the 11 bits of a header with a slot, and also a whole command response of 6 +
    // 1 + 9 = 16 bits.
    while (transport_.buffered().size() >= RoutingHeader::byte_length) {
        bsn::BitReader reader(transport_.buffered());
        auto const header = TRY(native::read_routing_header(reader));
        auto record = header.service_slot ? decode_body(header, reader) : decode_command_response(header, reader);
        if (record) {
            transport_.consume(record->byte_length);
            return *std::move(record);
        }
        // Nothing was consumed, so the next attempt decodes from the same first byte.
        if (record.error().is(CoreError::IncompleteFrame))
            break;
        trace_failure(header, reader, record.error());

        // Consulted only after decoding has failed, so a route that the protocol can decode is
        // returned even if it is listed.
        auto const* ignored = ignored_record(header);
        if (!ignored) {
            trace_unmapped(header, record.error());
            return fail(std::move(record).error());
        }
        // Skipping a part would make the rest of the record look like a new header.
        if (transport_.buffered().size() < ignored->byte_length)
            break;
        transport_.consume(ignored->byte_length);
    }
    return std::nullopt;
}

CoreResult<InboundNativeRecord> NativeClient::decode_command_response(RoutingHeader header, bsn::BitReader& reader)
{
    auto const result = static_cast<std::uint16_t>(TRY(reader.read_bits(RoutingHeader::result_bits)));
    return InboundNativeRecord{CommandResponse{header.command_id, result}, header, RoutingHeader::result_bits,
                               RoutingHeader::byte_length};
}

CoreResult<InboundNativeRecord> NativeClient::decode_body(RoutingHeader header, bsn::BitReader& reader) const
{
    auto decoded = TRY(decode_record(*protocol_, header, reader));
    // The position counts from the start of the header. A chat message "hi" with a 32-bit field
    // ends at bit 75, which gives 75 - 11 = 64 body bits and 10 bytes.
    auto const end = reader.position();
    auto const bytes = reader.bytes().first(bsn::bytes_for_bits(end));
    trace_fill_bits(header, decoded.type_id, reader);
    inspect::capture_native_record(*protocol_, inspect::Direction::Incoming, header, bytes, end);
    return InboundNativeRecord{std::move(decoded.record), header, end - header.bit_length(), bytes.size(),
                               decoded.type_id};
}

bool NativeClient::is_tracing() const
{
    return trace::trace_enabled() || environment_.has("OMBRIVANTEL_PARTY_TRACE");
}

bool NativeClient::is_probing() const
{
    return environment_.has("OMBRIVANTEL_CHAT_PROBE") || environment_.has("OMBRIVANTEL_LOBBY_PROBE");
}

void NativeClient::trace_failure(RoutingHeader header, bsn::BitReader const& reader, CoreError const& error) const
{
    if (is_tracing())
        trace_to_console(fmt::format("failed inbound route slot={} command={} at bit {}: {}; buffer={}",
                                     header.slot_text(), header.command_id, reader.position(), error.to_string(),
                                     hex_head(transport_.buffered(), NativeTransport::buffer_limit)));
}

void NativeClient::trace_unmapped(RoutingHeader header, CoreError const& error) const
{
    auto const buffered = transport_.buffered();
    // An unmapped route comes from `decode_body`, which is called only with a slot, so the slot
    // can be dereferenced.
    if (error.is(CoreError::UnmappedNativeRoute) && is_probing())
        trace_to_console(fmt::format("probe <- UNMAPPED slot={} command={} buffered={} head={}", *header.service_slot,
                                     header.command_id, buffered.size(), hex_head(buffered, unmapped_trace_bytes)));
}

// Takes the reader by value, so reading the fill doesn't move the caller's position. A record that
// ends at bit 12 has 4 fill bits; if they are all set, the value is 15. Such a record is still
// accepted.
void NativeClient::trace_fill_bits(RoutingHeader header, TypeId type_id, bsn::BitReader reader) const
{
    auto const end = reader.position();
    auto const fill_bits = bsn::bits_to_byte_boundary(end);
    auto const fill = reader.read_bits(fill_bits).value_or(0);
    if (fill != 0 && is_tracing())
        trace_to_console(fmt::format("ignored non-zero inbound unused bits slot={} command={} type={} logical_bits={} "
                                     "unused_bits={} unused_value={}",
                                     header.slot_text(), header.command_id, type_id, end, fill_bits, fill));
}

void NativeClient::trace_end_of_stream() const
{
    auto const buffered = transport_.buffered();
    if (is_probing())
        trace_to_console(fmt::format("probe <- EOF with {} buffered byte(s) head={}", buffered.size(),
                                     hex_head(buffered, end_of_stream_trace_bytes)));
}

} // namespace sc2

#pragma once
#include "core/games/sc2/native/protocol.h"
#include "core/games/sc2/native/records/record.h"
#include "core/games/sc2/native/transport.h"
#include "system/environment.h"

#include <memory>
#include <optional>

namespace sc2 {

struct InboundNativeRecord {
    NativeRecord record;
    RoutingHeader header;
    std::uint64_t body_bits = 0;
    /// With the bits that fill the last byte.
    std::uint64_t byte_length = 0;
    /// 0 for a `CommandResponse`.
    TypeId type_id = 0;
};

/// The client's end of a native connection: records out, records in. It belongs to one thread.
class NativeClient {
public:
    /// The time-out holds for each send and, until it is changed, for each awaited record.
    NativeClient(NativeProtocol const&, std::unique_ptr<net::Stream>, Duration timeout,
                 Environment = Environment::of_process());

    NativeProtocol const& protocol() const { return *protocol_; }

    /// Sends one whole record.
    CoreResult<> send_bytes(ByteView record);

    /// Waits for the next record; bytes that make none don't prolong the wait.
    /// After a failure that `is_timeout()` the read can be repeated and nothing is lost.
    /// A record that can't be decoded stays where it is, and fails every later read as well.
    CoreResult<InboundNativeRecord> read_record();

    Duration read_timeout() const { return read_timeout_; }
    void set_read_timeout(Duration timeout) { read_timeout_ = timeout; }

    /// From now on, waking it ends a waiting read as a time-out would.
    void set_waker(net::Waker waker) { waker_ = std::move(waker); }

    /// Whether bytes have arrived that no read has given out yet.
    bool has_buffered_bytes() const { return !transport_.buffered().empty(); }

    CoreResult<> enable_protection(ByteView key_material, ProtectionLabels const&);

    net::Address peer() const { return transport_.stream().peer(); }
    net::ShutdownHandle shutdown_handle() const { return transport_.stream().shutdown_handle(); }

private:
    void gather_long_record(Duration patience);
    /// Nothing while the buffer holds no whole record.
    CoreResult<std::optional<InboundNativeRecord>> cut_record();
    static CoreResult<InboundNativeRecord> decode_command_response(RoutingHeader, bsn::BitReader&);
    CoreResult<InboundNativeRecord> decode_body(RoutingHeader, bsn::BitReader&) const;

    bool is_tracing() const;
    bool is_probing() const;
    void trace_failure(RoutingHeader, bsn::BitReader const&, CoreError const&) const;
    void trace_unmapped(RoutingHeader, CoreError const&) const;
    void trace_fill_bits(RoutingHeader, TypeId, bsn::BitReader) const;
    void trace_end_of_stream() const;

    NativeProtocol const* protocol_;
    NativeTransport transport_;
    Duration send_timeout_;
    Duration read_timeout_;
    std::optional<net::Waker> waker_;
    Environment environment_;
};

} // namespace sc2

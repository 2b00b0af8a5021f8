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
    /// Includes the bits that fill the last byte.
    std::uint64_t byte_length = 0;
    /// 0 for a `CommandResponse`.
    TypeId type_id = 0;
};

/// The client's end of a native connection, which sends and receives records. Only one thread may use it.
class NativeClient {
public:
    /// The timeout applies to each send, and also to each read until `set_read_timeout` changes it.
    NativeClient(NativeProtocol const&, std::unique_ptr<net::Stream>, Duration timeout,
                 Environment = Environment::of_process());

    NativeProtocol const& protocol() const { return *protocol_; }

    /// Sends one whole record.
    CoreResult<> send_bytes(ByteView record);

    /// Waits for the next record. Incomplete or ignored records don't extend the timeout. After a failure that
    /// `is_timeout()`, the read can be repeated without losing data. A record that can't be decoded stays in the
    /// buffer, so every later read fails as well.
    CoreResult<InboundNativeRecord> read_record();

    Duration read_timeout() const { return read_timeout_; }
    void set_read_timeout(Duration timeout) { read_timeout_ = timeout; }

    /// Sets a waker that ends a waiting read like a timeout.
    void set_waker(net::Waker waker) { waker_ = std::move(waker); }

    /// Whether bytes have arrived that don't belong to a returned record.
    bool has_buffered_bytes() const { return !transport_.buffered().empty(); }

    CoreResult<> enable_protection(ByteView key_material, ProtectionLabels const&);

    net::Address peer() const { return transport_.stream().peer(); }
    net::ShutdownHandle shutdown_handle() const { return transport_.stream().shutdown_handle(); }

private:
    void gather_long_record(Duration patience);
    /// Removes the next record from the buffer. Returns nothing while the buffer holds no complete record.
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

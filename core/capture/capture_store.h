#pragma once
#include "core/capture/captured.h"
#include "system/clock.h"

#include <deque>
#include <mutex>
#include <vector>

namespace inspect {

/// The most recent protocol traffic, for the protocol viewer. Any thread may use it.
class CaptureStore {
public:
    static constexpr std::size_t capacity = 512;

    explicit CaptureStore(Clock const& clock) : clock_(clock) {}

    /// Takes traffic that holds no secrets any more; the oldest record makes room.
    void push(CapturedTraffic);
    /// Pairs a response with its request and blanks the secrets that the pair's procedure carries.
    void push_bgs_message(Direction, bgs::Header const&, std::size_t body_length, ByteView message);

    /// The records after the one with this sequence number, or all; oldest first.
    std::vector<CapturedRecord> records_since(std::optional<std::uint64_t> sequence = {}) const;
    void clear();

    /// A paused store drops whatever it is given.
    void set_paused(bool);
    bool paused() const;

private:
    struct PendingRequest {
        Direction answer_direction;
        std::uint32_t token;
        RpcIdentity identity;
    };

    void append(CapturedTraffic);
    std::optional<RpcIdentity> identify(Direction, bgs::Header const&, bool is_response);
    std::optional<RpcIdentity> take_pending(Direction answer_direction, std::uint32_t token);

    Clock const& clock_;
    mutable std::mutex mutex_;
    std::deque<CapturedRecord> ring_;
    std::deque<PendingRequest> pending_requests_;
    std::uint64_t next_sequence_ = 0;
    bool paused_ = false;
};

/// The process's own store, which the capture points fill.
CaptureStore& capture_store();

} // namespace inspect

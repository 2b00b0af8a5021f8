#pragma once
#include "core/capture/captured.h"
#include "system/channel.h"
#include "system/clock.h"

#include <deque>
#include <mutex>
#include <vector>

namespace inspect {

/// Says that there are new records.
struct CaptureNews {};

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
    /// That of the last record ever taken, if there was one.
    std::optional<std::uint64_t> newest_sequence() const;
    void clear();

    /// Has news after each new record, for as long as it is kept. News that isn't taken isn't repeated, so take it
    /// before reading the records. Whatever it wakes must leave the store alone on that thread.
    Receiver<CaptureNews> watch();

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
    std::optional<RpcIdentity> identify(Direction, bgs::Header const&);
    std::optional<RpcIdentity> take_pending(Direction answer_direction, std::uint32_t token);

    Clock const& clock_;
    mutable std::mutex mutex_;
    std::deque<CapturedRecord> ring_;
    std::deque<PendingRequest> pending_requests_;
    std::uint64_t next_sequence_ = 0;
    std::vector<Sender<CaptureNews>> watchers_;
    bool paused_ = false;
};

/// As records are stamped; 0 for a time before 1970.
std::uint64_t unix_milliseconds(WallTime);

/// The process's own store, which the capture points fill.
CaptureStore& capture_store();

} // namespace inspect

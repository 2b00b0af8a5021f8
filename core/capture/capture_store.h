#pragma once
#include "core/capture/captured.h"
#include "system/channel.h"
#include "system/clock.h"

#include <algorithm>
#include <deque>
#include <functional>
#include <mutex>
#include <vector>

namespace inspect {

/// Sent after a new record, and after a sign-out has removed all records.
struct CaptureNews {};

/// The most recent protocol traffic, for the protocol viewer. Any thread may use it.
class CaptureStore {
public:
    static constexpr std::size_t capacity = 512;
    static constexpr std::size_t byte_capacity = 32 << 20;

    explicit CaptureStore(Clock const& clock) : clock_(clock) {}

    /// Adds traffic whose secrets are already blanked. The oldest records make room.
    void push(CapturedTraffic);
    /// Adds an RPC message and blanks its secrets. The request's procedure tells which parts of a response are secret.
    void push_bgs_message(Direction, bgs::Header const&, std::size_t body_length, ByteView message);

    /// The records after the one with this sequence number, or all; oldest first.
    std::vector<CapturedRecord> records_since(std::optional<std::uint64_t> sequence = {}) const;
    /// The sequence number of the last record ever added, if any.
    std::optional<std::uint64_t> newest_sequence() const;
    void clear();

    /// Called at a sign-out. Removes all records, and drops later ones from threads that still serve the old account.
    void forget_account();
    /// Changes with each sign-out. A viewer must then drop its records too.
    std::uint64_t account() const;
    /// Assigns all later records of the calling thread to the current account.
    void serve_account() const;

    /// The receiver gets a message after each new record and each sign-out, unless an earlier message is still unread.
    /// So take the message before reading the records. The receiver's callback runs with the store locked and must not
    /// call the store.
    Receiver<CaptureNews> watch();

    /// A paused store drops new records.
    void set_paused(bool);
    bool paused() const;

    /// How many of the oldest records exceed the limits. Viewers use the same limits for their own lists.
    template <typename Records, typename Projection = std::identity>
    static std::size_t surplus(Records const& records, Projection captured = {})
    {
        std::size_t kept = 0;
        for (std::size_t bytes = 0; kept < std::min(records.size(), capacity); ++kept) {
            bytes += std::invoke(captured, records[records.size() - 1 - kept]).size;
            if (bytes > byte_capacity)
                break;
        }
        return records.size() - kept;
    }

private:
    struct PendingRequest {
        Direction answer_direction;
        std::uint32_t token;
        RpcIdentity identity;
    };

    bool is_listening() const;
    void append(CapturedTraffic);
    void ring_watchers();
    std::optional<RpcIdentity> identify(Direction, bgs::Header const&);
    std::optional<RpcIdentity> take_pending(Direction answer_direction, std::uint32_t token);

    Clock const& clock_;
    mutable std::mutex mutex_;
    std::deque<CapturedRecord> ring_;
    std::deque<PendingRequest> pending_requests_;
    std::uint64_t next_sequence_ = 0;
    std::vector<Sender<CaptureNews>> watchers_;
    std::uint64_t account_ = 0;
    bool paused_ = false;
};

/// The format of `captured_at_ms`; 0 for a time before 1970.
std::uint64_t unix_milliseconds(WallTime);

/// The process-wide store, which the functions of `capture.h` fill.
CaptureStore& capture_store();

} // namespace inspect

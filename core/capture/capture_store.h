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

/// Says that there are new records, or that an account's have gone.
struct CaptureNews {};

/// The most recent protocol traffic, for the protocol viewer. Any thread may use it.
class CaptureStore {
public:
    static constexpr std::size_t capacity = 512;
    static constexpr std::size_t byte_capacity = 32 << 20;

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

    /// At a sign-out: forgets all records, and drops what any thread still hands in for the account that has left.
    void forget_account();
    /// Another number after each sign-out, upon which a viewer has to forget its records too.
    std::uint64_t account() const;
    /// What the calling thread hands in from now on belongs to the account that is there now.
    void serve_account() const;

    /// Has news after each new record and each sign-out, for as long as it is kept. News that isn't taken isn't
    /// repeated, so take it before reading the records. Whatever it wakes must leave the store alone on that thread.
    Receiver<CaptureNews> watch();

    /// A paused store drops whatever it is given.
    void set_paused(bool);
    bool paused() const;

    /// How many of the oldest records, in the store's own list or in a viewer's, have to make room for the others.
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

/// As records are stamped; 0 for a time before 1970.
std::uint64_t unix_milliseconds(WallTime);

/// The process's own store, which the capture points fill.
CaptureStore& capture_store();

} // namespace inspect

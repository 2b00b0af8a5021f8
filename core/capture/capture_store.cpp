#include "core/capture/capture_store.h"

#include "core/capture/bgs_secrets.h"

#include <algorithm>

namespace inspect {
namespace {

Direction opposite(Direction direction)
{
    return direction == Direction::Incoming ? Direction::Outgoing : Direction::Incoming;
}

} // namespace

void CaptureStore::push(CapturedTraffic traffic)
{
    std::scoped_lock const lock(mutex_);
    if (!paused_)
        append(std::move(traffic));
}

void CaptureStore::push_bgs_message(Direction direction, bgs::Header const& header, std::size_t body_length,
                                    ByteView message)
{
    std::scoped_lock const lock(mutex_);
    if (paused_) {
        // Its answer must not pass for that of an older request with this token: the wrong bytes would be blanked.
        if (!is_response(header))
            take_pending(opposite(direction), header.token);
        return;
    }

    BgsCapture capture{
        .header = header,
        .bytes = to_bytes(message),
        .rpc_identity = identify(direction, header),
        .direction = direction,
    };
    if (header.size && *header.size != body_length)
        capture.note = fmt::format("header declares {} body bytes, received {}", *header.size, body_length);
    blank_bgs_secrets(capture, body_length);
    append(std::move(capture));
}

std::vector<CapturedRecord> CaptureStore::records_since(std::optional<std::uint64_t> sequence) const
{
    std::scoped_lock const lock(mutex_);
    auto const first =
        sequence ? std::ranges::upper_bound(ring_, *sequence, {}, &CapturedRecord::sequence) : ring_.begin();
    return {first, ring_.end()};
}

std::optional<std::uint64_t> CaptureStore::newest_sequence() const
{
    std::scoped_lock const lock(mutex_);
    return next_sequence_ > 0 ? std::optional(next_sequence_ - 1) : std::nullopt;
}

void CaptureStore::clear()
{
    std::scoped_lock const lock(mutex_);
    ring_.clear();
    pending_requests_.clear();
}

Receiver<CaptureNews> CaptureStore::watch()
{
    auto channel = Channel<CaptureNews>::bounded(1);
    std::scoped_lock const lock(mutex_);
    watchers_.push_back(std::move(channel.sender));
    return std::move(channel.receiver);
}

void CaptureStore::set_paused(bool paused)
{
    std::scoped_lock const lock(mutex_);
    paused_ = paused;
}

bool CaptureStore::paused() const
{
    std::scoped_lock const lock(mutex_);
    return paused_;
}

void CaptureStore::append(CapturedTraffic traffic)
{
    if (ring_.size() == capacity)
        ring_.pop_front();
    ring_.push_back({std::move(traffic), next_sequence_++, unix_milliseconds(clock_.wall())});

    std::erase_if(watchers_, [](auto const& watcher) { return watcher.is_closed(); });
    for (auto const& watcher : watchers_)
        (void)watcher.send({});
}

std::optional<RpcIdentity> CaptureStore::identify(Direction direction, bgs::Header const& header)
{
    auto const named = header.method();
    if (is_response(header)) {
        auto const asked = take_pending(direction, header.token);
        return asked ? asked : named;
    }
    if (named) {
        take_pending(opposite(direction), header.token);
        // The server's notifications are never answered.
        if (pending_requests_.size() == capacity)
            pending_requests_.pop_front();
        pending_requests_.push_back({opposite(direction), header.token, *named});
    }
    return named;
}

std::optional<RpcIdentity> CaptureStore::take_pending(Direction answer_direction, std::uint32_t token)
{
    auto const found = std::ranges::find_if(pending_requests_, [&](PendingRequest const& request) {
        return request.answer_direction == answer_direction && request.token == token;
    });
    if (found == pending_requests_.end())
        return std::nullopt;
    auto const identity = found->identity;
    pending_requests_.erase(found);
    return identity;
}

std::uint64_t unix_milliseconds(WallTime time)
{
    return std::max<std::int64_t>(time.time_since_epoch() / 1ms, 0);
}

CaptureStore& capture_store()
{
    // Never destroyed: a network thread may still be at work when the process ends.
    static auto& store = *new CaptureStore(real_clock());
    return store;
}

} // namespace inspect

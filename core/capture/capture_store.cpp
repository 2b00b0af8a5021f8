/*
 * Keeps recent traffic in a list bounded by count and bytes, and tells watchers when it changes.
 * Both push methods end in `append`, which numbers and stamps a record, trims the oldest ones and
 * rings the watchers. RPC messages are first matched with their pending request, which selects the
 * secrets to blank. One mutex guards all this state; the private methods don't lock it themselves
 * and need a caller that holds it. A per-thread account number, compared with the store's own,
 * keeps out records from before a sign-out.
 */
#include "core/capture/capture_store.h"

#include "core/capture/bgs_secrets.h"
#include "system/overloaded.h"

#include <algorithm>
#include <limits>

namespace inspect {
namespace {

/// Records of a thread that serves no account are always kept.
thread_local auto served_account = std::numeric_limits<std::uint64_t>::max();

std::size_t size_of(HttpCapture const& http)
{
    // The target counts four times, since viewers copy it for the record's names and the search.
    auto size = 4 * http.target.size() + http.body.size();
    // Counting the pair objects too keeps a flood of empty headers from seeming free.
    for (auto const& header : http.headers)
        size += sizeof header + header.first.size() + header.second.size();
    return size;
}

// Blanked ranges count as well, since a message full of tiny secrets can need more memory for them
// than for its bytes.
std::size_t size_of(CapturedTraffic const& traffic)
{
    return std::visit(
        Overloaded{
            [](NativeCapture const& native) { return native.bytes.size(); },
            [](BgsCapture const& bgs) { return bgs.bytes.size() + bgs.blanked.size() * sizeof(ByteRange); },
            [](HttpCapture const& http) { return size_of(http); },
        },
        traffic);
}

Direction opposite(Direction direction)
{
    return direction == Direction::Incoming ? Direction::Outgoing : Direction::Incoming;
}

} // namespace

void CaptureStore::push(CapturedTraffic traffic)
{
    // The check and the append share one lock. Otherwise a sign-out between them would let a
    // record of the old account into the emptied list.
    std::scoped_lock const lock(mutex_);
    if (is_listening())
        append(std::move(traffic));
}

// `body_length` must not exceed the message's size, because the start of the body is found by
// counting back from the end.
void CaptureStore::push_bgs_message(Direction direction, bgs::Header const& header, std::size_t body_length,
                                    ByteView message)
{
    std::scoped_lock const lock(mutex_);
    if (!is_listening()) {
        // Drop an older request with this token. Paired with the wrong request, a response would have the wrong bytes
        // blanked.
        if (!is_response(header))
            take_pending(opposite(direction), header.token);
        return;
    }

    BgsCapture capture{
        // Viewers need only these fields. A whole decoded header may take a hundred times the memory of its bytes.
        .header =
            bgs::Header{.service_id = header.service_id, .token = header.token, .is_response = header.is_response},
        .bytes = to_bytes(message),
        .rpc_identity = identify(direction, header),
        .direction = direction,
    };
    // A wrong size is just noted. Blanking goes by the length received.
    if (header.size && *header.size != body_length)
        capture.note = fmt::format("header declares {} body bytes, received {}", *header.size, body_length);
    // This needs the identity and direction set above, and must precede `append`, which makes the
    // traffic immutable.
    blank_bgs_secrets(capture, body_length);
    append(std::move(capture));
}

std::vector<CapturedRecord> CaptureStore::records_since(std::optional<std::uint64_t> sequence) const
{
    std::scoped_lock const lock(mutex_);
    // Sequence numbers ascend in the list, so a binary search works. If the list holds 1 to 512,
    // asking for those after 510 gives 511 and 512. A number older than the whole list gives
    // everything.
    auto const first =
        sequence ? std::ranges::upper_bound(ring_, *sequence, {}, &CapturedRecord::sequence) : ring_.begin();
    return {first, ring_.end()};
}

std::optional<std::uint64_t> CaptureStore::newest_sequence() const
{
    std::scoped_lock const lock(mutex_);
    return next_sequence_ > 0 ? std::optional(next_sequence_ - 1) : std::nullopt;
}

// The sequence numbers go on, so a viewer's last number stays valid. Watchers aren't told.
void CaptureStore::clear()
{
    std::scoped_lock const lock(mutex_);
    ring_.clear();
    pending_requests_.clear();
}

void CaptureStore::forget_account()
{
    std::scoped_lock const lock(mutex_);
    ring_.clear();
    pending_requests_.clear();
    // From here on, `is_listening` rejects threads that still have the old number, until they call
    // `serve_account` again.
    ++account_;
    ring_watchers();
}

std::uint64_t CaptureStore::account() const
{
    std::scoped_lock const lock(mutex_);
    return account_;
}

void CaptureStore::serve_account() const
{
    served_account = account();
}

Receiver<CaptureNews> CaptureStore::watch()
{
    // One slot is enough, as the message carries no data and just says that something changed.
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

// After the first sign-out `account_` is 1, so a thread that serves 0 is ignored. A thread that
// never chose an account has the largest number and passes.
bool CaptureStore::is_listening() const
{
    return !paused_ && served_account >= account_;
}

void CaptureStore::append(CapturedTraffic traffic)
{
    // The size must be taken before the traffic is moved away.
    auto const size = size_of(traffic);
    ring_.push_back({std::make_shared<CapturedTraffic const>(std::move(traffic)), next_sequence_++,
                     unix_milliseconds(clock_.wall()), size});
    // The new record is already in the list and counts towards the limits. A 513th record pushes
    // out one; a record that alone exceeds the byte limit leaves the list empty.
    ring_.erase(ring_.begin(), ring_.begin() + static_cast<std::ptrdiff_t>(surplus(ring_)));
    ring_watchers();
}

void CaptureStore::ring_watchers()
{
    std::erase_if(watchers_, [](auto const& watcher) { return watcher.is_closed(); });
    // The result of sending doesn't matter: a full channel already holds an unread message.
    for (auto const& watcher : watchers_)
        (void)watcher.send({});
}

// Requests are stored under the direction their answer will take, so a response is looked up by
// its own direction. An outgoing request with token 7 waits as incoming 7. A response without a
// stored request falls back on the method in its own header, if any.
std::optional<RpcIdentity> CaptureStore::identify(Direction direction, bgs::Header const& header)
{
    auto const named = header.method();
    if (is_response(header)) {
        auto const asked = take_pending(direction, header.token);
        return asked ? asked : named;
    }
    if (named) {
        // A reused token replaces the older request, so a direction and token match at most one
        // entry.
        take_pending(opposite(direction), header.token);
        // Notifications are never answered, so old entries must go.
        if (pending_requests_.size() == capacity)
            pending_requests_.pop_front();
        pending_requests_.push_back({opposite(direction), header.token, *named});
    }
    return named;
}

// Removes the entry it finds, so a second response with the same token finds nothing. The
// direction is part of the key because both sides may use the same token at once.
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
    // Without the lower bound, a negative time would become a huge unsigned number.
    return std::max<std::int64_t>(time.time_since_epoch() / 1ms, 0);
}

CaptureStore& capture_store()
{
    // Never destroyed: a network thread may still be at work when the process ends.
    static auto& store = *new CaptureStore(real_clock());
    return store;
}

} // namespace inspect

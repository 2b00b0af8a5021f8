/*
 * Turns a recorder's events into numbered, timed envelopes and sends them to the uplink's thread.
 * `publish` first makes sure that the header is sent, then `emit_live_event` decides whether the
 * event may go, and `offer` stamps and sends it. An event that is lost still uses up a number, and
 * the losses are reported by a `Dropped` event ahead of a later one.
 */
#include "app/uplink/feed_stream.h"

#include "system/bytes.h"

#include <algorithm>

namespace app {
namespace {

/// The channel to the uplink's thread limits only the number of events, and a long list of users takes as much memory
/// as thousands of events.
constexpr std::ptrdiff_t most_users_under_way = 16'384;

constexpr PerProduct<std::string_view> product_texts{"sc2", "scr", "wc3"};

std::uint64_t unix_milliseconds(Clock const& clock)
{
    // A clock set before 1970 gives 0, since a negative time would become a huge unsigned number.
    return static_cast<std::uint64_t>(std::max(clock.wall(), WallTime{}).time_since_epoch() / 1ms);
}

} // namespace

FeedStream::FeedStream(FeedOutlet outlet, ProductKind product) : outlet_(std::move(outlet))
{
    header_ = {
        .id = to_hex(outlet_.random.bytes<16>()),
        .product = product_texts[index_of(product)],
        .client_version = OMBRIVANTEL_VERSION,
        .started_at = unix_milliseconds(outlet_.clock),
    };
}

bool FeedStream::ensure_started()
{
    if (!is_on())
        return false;
    // The state changes only once the channel has taken the header, so after a full channel the
    // next call tries again.
    if (state_ != State::Streaming && outlet_.sender.send(header_)) {
        state_ = State::Streaming;
        emit_live_event(feed::SessionStarted{});
    }
    return state_ == State::Streaming;
}

void FeedStream::publish(LiveFeedEvent event)
{
    if (ensure_started())
        emit_live_event(std::move(event));
}

void FeedStream::heartbeat()
{
    if (!is_on())
        end();
    else if (state_ == State::Streaming)
        emit_live_event(feed::Heartbeat{});
}

void FeedStream::end()
{
    if (state_ != State::Streaming)
        return;
    // `emit_live_event` doesn't look at the state, so the last event still goes out, while a
    // second call returns early.
    state_ = State::Ended;
    emit_live_event(feed::SessionEnded{});
}

void FeedStream::emit_live_event(LiveFeedEvent event)
{
    if (listed_users(event) > 0 && shared().users_under_way >= most_users_under_way) {
        ++next_seq_;
        ++pending_dropped_;
        return;
    }
    // A notice that fails has used up a number too, so it adds itself to the count.
    if (pending_dropped_ > 0)
        pending_dropped_ = offer(feed::Dropped{pending_dropped_}) ? 0 : pending_dropped_ + 1;
    if (!offer(std::move(event)))
        ++pending_dropped_;
}

bool FeedStream::offer(LiveFeedEvent event)
{
    // Counted first, because the event is moved away below.
    auto const users = static_cast<std::ptrdiff_t>(listed_users(event));
    SessionEvent envelope{header_.id, {next_seq_++, unix_milliseconds(outlet_.clock), std::move(event)}};
    auto const sent = outlet_.sender.send(std::move(envelope)).has_value();
    shared().users_under_way += sent ? users : 0;
    return sent;
}

} // namespace app

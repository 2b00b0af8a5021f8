#include "app/uplink/feed_queue.h"

#include <algorithm>

namespace app {
namespace {

template <class Kind>
constexpr auto is = &StampedLiveFeedEvent::is<Kind>;

/// After a session's end, the end of its run is not going to come.
bool closes_a_run(StampedLiveFeedEvent const& stamped)
{
    return stamped.is<feed::SessionSynced>() || stamped.is<feed::SessionEnded>();
}

/// How many events are missed when this one is lost.
std::uint64_t weight_of(StampedLiveFeedEvent const& stamped)
{
    auto const* const dropped = std::get_if<feed::Dropped>(&stamped.event);
    return 1 + (dropped ? dropped->count : 0);
}

} // namespace

void FeedQueue::push_feed_event(StampedLiveFeedEvent event, Instant now)
{
    if (events_.empty())
        waiting_since_ = now;
    while (events_.size() >= queue_limit && events_.size() - events_.front().is<feed::Dropped>() >= queue_limit)
        drop_oldest();
    events_.push_back(std::move(event));
}

/// The notice takes over the number and time of the last event that it stands for.
void FeedQueue::drop_oldest()
{
    std::uint64_t lost_before = 0;
    if (auto const* const notice = std::get_if<feed::Dropped>(&events_.front().event)) {
        lost_before = notice->count;
        events_.pop_front();
    }
    events_.front().event = feed::Dropped{lost_before + weight_of(events_.front())};
}

std::optional<Instant> FeedQueue::due_at() const
{
    if (batch_len() == 0)
        return std::nullopt;
    bool const at_once = events_.size() >= batch_limit || std::ranges::any_of(events_, is<feed::SessionSynced>);
    return at_once ? waiting_since_ : waiting_since_ + batch_delay;
}

/// A sync run travels in one batch, so that the page never shows half of it.
std::size_t FeedQueue::batch_len() const
{
    auto const limit = std::min(events_.size(), batch_limit);
    auto const end = events_.begin() + static_cast<std::ptrdiff_t>(limit);
    auto const run = std::ranges::find_if(events_.begin(), end, is<feed::SyncStarted>);
    bool const run_fits = std::ranges::any_of(run, end, closes_a_run);
    // Its end may have been lost, and must not be waited for while everything else piles up behind it.
    bool const run_never_fits = run == events_.begin() && limit == batch_limit;
    return run_fits || run_never_fits ? limit : static_cast<std::size_t>(run - events_.begin());
}

Batch FeedQueue::take_batch(Instant now)
{
    auto const end = events_.begin() + static_cast<std::ptrdiff_t>(batch_len());
    Batch batch(std::make_move_iterator(events_.begin()), std::make_move_iterator(end));
    events_.erase(events_.begin(), end);
    waiting_since_ = now;
    return batch;
}

void FeedQueue::requeue_front(Batch batch)
{
    events_.insert(events_.begin(), std::make_move_iterator(batch.begin()), std::make_move_iterator(batch.end()));
}

} // namespace app

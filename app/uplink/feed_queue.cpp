#include "app/uplink/feed_queue.h"

#include <algorithm>

namespace app {
namespace {

template <class Kind>
constexpr auto is = &StampedLiveFeedEvent::is<Kind>;

/// The end of the session closes a sync run too, since no `SessionSynced` will follow.
bool closes_a_run(StampedLiveFeedEvent const& stamped)
{
    return stamped.is<feed::SessionSynced>() || stamped.is<feed::SessionEnded>();
}

std::uint64_t events_missed_without(StampedLiveFeedEvent const& stamped)
{
    auto const* const dropped = std::get_if<feed::Dropped>(&stamped.event);
    return 1 + (dropped ? dropped->count : 0);
}

std::size_t users_in(Batch const& batch)
{
    std::size_t users = 0;
    for (auto const& stamped : batch)
        users += listed_users(stamped.event);
    return users;
}

} // namespace

void FeedQueue::push_feed_event(StampedLiveFeedEvent event, Instant now)
{
    if (events_.empty())
        waiting_since_ = now;
    while (events_.size() >= queue_limit && events_.size() - events_.front().is<feed::Dropped>() >= queue_limit)
        drop_oldest();
    users_ += listed_users(event.event);
    while (users_ > queue_user_limit && users_ > listed_users(event.event))
        drop_oldest_list();
    events_.push_back(std::move(event));
}

/// The `Dropped` event takes the sequence number and time of the last event that it replaces.
void FeedQueue::drop_oldest()
{
    std::uint64_t lost_before = 0;
    if (auto const* const notice = std::get_if<feed::Dropped>(&events_.front().event)) {
        lost_before = notice->count;
        events_.pop_front();
    }
    auto& oldest = events_.front();
    users_ -= listed_users(oldest.event);
    oldest.event = feed::Dropped{lost_before + events_missed_without(oldest)};
}

void FeedQueue::drop_oldest_list()
{
    auto const oldest = std::ranges::find_if(events_, &listed_users, &StampedLiveFeedEvent::event);
    users_ -= listed_users(oldest->event);
    oldest->event = feed::Dropped{1};
}

std::optional<Instant> FeedQueue::due_at() const
{
    if (batch_len() == 0)
        return std::nullopt;
    bool const at_once = next_load().is_full() || std::ranges::any_of(events_, is<feed::SessionSynced>);
    return at_once ? waiting_since_ : waiting_since_ + batch_delay;
}

FeedQueue::Load FeedQueue::next_load() const
{
    Load load;
    for (auto const& stamped : events_) {
        if (load.is_full())
            break;
        ++load.events;
        load.users += listed_users(stamped.event);
    }
    return load;
}

/// A sync run, which `SyncStarted` begins, is sent in one batch, so that the public page never shows half of it.
std::size_t FeedQueue::batch_len() const
{
    auto const load = next_load();
    auto const end = events_.begin() + static_cast<std::ptrdiff_t>(load.events);
    auto const run = std::ranges::find_if(events_.begin(), end, is<feed::SyncStarted>);
    bool const run_fits = std::ranges::any_of(run, end, closes_a_run);
    // A run that is too long for a batch, or whose end was lost, must not block the queue.
    bool const run_never_fits = run == events_.begin() && load.is_full();
    return run_fits || run_never_fits ? load.events : static_cast<std::size_t>(run - events_.begin());
}

Batch FeedQueue::take_batch(Instant now)
{
    auto const end = events_.begin() + static_cast<std::ptrdiff_t>(batch_len());
    Batch batch(std::make_move_iterator(events_.begin()), std::make_move_iterator(end));
    events_.erase(events_.begin(), end);
    users_ -= users_in(batch);
    waiting_since_ = now;
    return batch;
}

void FeedQueue::requeue_front(Batch batch)
{
    users_ += users_in(batch);
    events_.insert(events_.begin(), std::make_move_iterator(batch.begin()), std::make_move_iterator(batch.end()));
}

} // namespace app

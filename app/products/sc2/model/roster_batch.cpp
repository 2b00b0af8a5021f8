/*
 * Collects member lists by slot and releases them together. Each add() moves the due time,
 * set_hovered() can hold the lists back, and take_due() hands them over and resets the batch.
 */
#include "app/products/sc2/model/roster_batch.h"

#include "app/state/timing.h"

namespace app {
namespace {

constexpr Duration first_delay = 45ms;
constexpr double delay_growth = 1.55;
constexpr Duration longest_delay = 240ms;
constexpr Duration longest_batch = 380ms;

constexpr Duration hover_step = 400ms;
constexpr Duration longest_hover_wait = 10s;

} // namespace

void RosterBatch::add(sc2::chat::ChannelRoster roster, Instant now)
{
    auto const slot = roster.channel_slot;
    pending_[slot] = std::move(roster);
    // Must run before `started_at_` is set, which tells a new batch from a running one. The delays
    // grow from 45 to 69.75 and 108.1125 ms, up to 240 ms.
    delay_ = started_at_ ? std::min(std::chrono::round<Duration>(delay_ * delay_growth), longest_delay) : first_delay;
    started_at_ = started_at_.value_or(now);
    // However many lists arrive, the batch is due 380 ms after its first one.
    due_at_ = std::min(now + delay_, *started_at_ + longest_batch);
}

void RosterBatch::clear()
{
    pending_.clear();
    started_at_ = due_at_ = postponed_since_ = std::nullopt;
}

void RosterBatch::set_hovered(bool hovered, Instant now)
{
    hovered_ = hovered;
    if (hovered)
        return;
    postponed_since_.reset();
    if (!pending_.empty())
        due_at_ = now;
}

RosterBatch::Rosters RosterBatch::take_due(Instant now)
{
    if (!is_due(due_at_, now))
        return {};
    if (hovered_) {
        // The ten seconds count from the first postponement, not from when the pointer arrived.
        postponed_since_ = postponed_since_.value_or(now);
        if (now - *postponed_since_ < longest_hover_wait) {
            due_at_ = now + hover_step;
            return {};
        }
    }
    auto due = std::move(pending_);
    clear();
    return due;
}

} // namespace app

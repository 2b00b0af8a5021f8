#pragma once

#include "core/games/sc2/chat/events.h"
#include "system/clock.h"

#include <map>

namespace app {

/// Delays new member lists, so that the roster of a busy channel changes only a few times a second. While the pointer
/// is over the roster, new lists wait for up to ten seconds.
class RosterBatch {
public:
    using Rosters = std::map<std::uint8_t, sc2::chat::ChannelRoster>;

    /// Replaces a waiting list for the same slot.
    void add(sc2::chat::ChannelRoster, Instant now);
    void drop(std::uint8_t slot) { pending_.erase(slot); }
    void clear();

    /// Sets whether the pointer is over the roster. When the pointer leaves, all waiting lists become due.
    void set_hovered(bool, Instant now);

    std::optional<Instant> due_at() const { return due_at_; }
    /// Removes and returns all waiting lists if they are due. Otherwise returns none.
    Rosters take_due(Instant now);

private:
    Rosters pending_;
    Duration delay_{};
    std::optional<Instant> started_at_;
    std::optional<Instant> due_at_;
    std::optional<Instant> postponed_since_;
    bool hovered_ = false;
};

} // namespace app

#pragma once

#include "core/games/sc2/chat/events.h"
#include "system/clock.h"

#include <map>

namespace app {

/// Member lists that wait to be shown, so that a busy channel rearranges its roster only a few times a second, and
/// not under the pointer.
class RosterBatch {
public:
    using Rosters = std::map<std::uint8_t, sc2::chat::ChannelRoster>;

    /// Replaces the one that waits for the same slot.
    void add(sc2::chat::ChannelRoster, Instant now);
    void drop(std::uint8_t slot) { pending_.erase(slot); }
    void clear();

    /// Whether the pointer is over the member list. Its leaving makes what waits due.
    void set_hovered(bool, Instant now);

    std::optional<Instant> due_at() const { return due_at_; }
    /// All that waits if its time has come, and else nothing.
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

#pragma once

#include "app/uplink/events.h"
#include "system/channel.h"
#include "system/random.h"

#include <atomic>
#include <mutex>

namespace app {

/// What the client, the recorders and the uplink's thread share. Any thread may use it.
class LiveFeedShared {
public:
    LiveFeedShared(bool enabled, ClubNames known) : enabled_(enabled), club_names_(std::move(known)) {}

    bool enabled() const { return enabled_; }
    void set_enabled(bool on) { enabled_ = on; }

    /// The names outlast a session, so that the next one can call its groups by them from the start.
    ClubNames club_names() const
    {
        std::scoped_lock const lock(mutex_);
        return club_names_;
    }

    void learn_club_name(std::uint32_t club, std::string name)
    {
        std::scoped_lock const lock(mutex_);
        club_names_[club] = std::move(name);
    }

private:
    std::atomic<bool> enabled_;
    mutable std::mutex mutex_;
    ClubNames club_names_;
};

/// A recorder's way to the uplink. Clock and random source must outlive the recorder.
struct FeedOutlet {
    Sender<LiveFeedEnvelope> sender;
    std::shared_ptr<LiveFeedShared> shared;
    Clock const& clock;
    Random& random;
};

} // namespace app

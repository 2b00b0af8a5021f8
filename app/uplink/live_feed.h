#pragma once

#include "app/uplink/events.h"
#include "system/channel.h"
#include "system/random.h"

#include <atomic>
#include <mutex>
#include <stop_token>

namespace app {

/// What the client, the recorders and the uplink's thread share. Any thread may use it.
class LiveFeedShared {
public:
    LiveFeedShared(bool enabled, ClubNames known) : club_names_(std::move(known)) { set_enabled(enabled); }

    bool enabled() const { return !switched_off().stop_requested(); }

    /// Switching off stops the request that is under way.
    void set_enabled(bool on)
    {
        std::scoped_lock const lock(mutex_);
        if (!on)
            off_.request_stop();
        else if (off_.stop_requested())
            off_ = {};
    }

    /// Stopped while the link is off. One that was taken while it was on stays stopped when it is on again.
    std::stop_token switched_off() const
    {
        std::scoped_lock const lock(mutex_);
        return off_.get_token();
    }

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

    void replace_club_names(ClubNames known)
    {
        std::scoped_lock const lock(mutex_);
        club_names_ = std::move(known);
    }

    /// Those whom the events list that are on their way to the uplink's thread, which may be stuck in a request.
    std::atomic<std::ptrdiff_t> users_under_way = 0;

private:
    mutable std::mutex mutex_;
    std::stop_source off_;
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

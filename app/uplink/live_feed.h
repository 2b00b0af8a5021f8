#pragma once

#include "app/uplink/events.h"
#include "system/channel.h"
#include "system/random.h"

#include <atomic>
#include <mutex>
#include <stop_token>

namespace app {

/// State that the client, the recorders and the uplink's thread share. Thread-safe.
class LiveFeedShared {
public:
    LiveFeedShared(bool enabled, ClubNames known) : club_names_(std::move(known)) { set_enabled(enabled); }

    bool enabled() const { return !switched_off().stop_requested(); }

    /// Switching off cancels the running request.
    void set_enabled(bool on)
    {
        std::scoped_lock const lock(mutex_);
        if (!on)
            off_.request_stop();
        else if (off_.stop_requested())
            off_ = {};
    }

    /// A token that is stopped as soon as the link is off, and stays stopped when the link is on again.
    std::stop_token switched_off() const
    {
        std::scoped_lock const lock(mutex_);
        return off_.get_token();
    }

    /// The names are kept between sessions, so that a new session can name its clubs from the start.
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

    /// The number of users in events that the uplink's thread hasn't received yet. A request may be blocking the
    /// thread.
    std::atomic<std::ptrdiff_t> users_under_way = 0;

private:
    mutable std::mutex mutex_;
    std::stop_source off_;
    ClubNames club_names_;
};

/// What a recorder needs to send events to the uplink's thread. Clock and random source must outlive the recorder.
struct FeedOutlet {
    Sender<LiveFeedEnvelope> sender;
    std::shared_ptr<LiveFeedShared> shared;
    Clock const& clock;
    Random& random;
};

} // namespace app

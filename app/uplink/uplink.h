#pragma once

#include "app/uplink/live_feed.h"
#include "app/uplink/live_link.h"
#include "app/uplink/uplink_setting.h"
#include "core/error.h"
#include "core/session/recorder.h"

/// The Live link publishes the open channels as a feed, and the chat never waits for it:
///
///     network threads: recorder → `FeedStream` → bounded channel → "sc2-uplink": `Publisher` → `FeedQueue` → service
namespace app {

/// Starts, controls and ends the uplink's thread.
class LiveLinkHandle {
public:
    static constexpr std::size_t channel_capacity = 1024;
    static constexpr Duration longest_flush = 4s;

    /// Shows the stored link at once, and starts the thread.
    LiveLinkHandle(UplinkSetting, std::shared_ptr<LiveLinkShared>, bool enabled, ClubNames);

    /// Waits until the remaining events have been posted, but no longer than `longest_flush`. Tell the sessions to end
    /// first.
    ~LiveLinkHandle();

    /// Once the link is off, nothing more is sent.
    void set_enabled(bool);

    /// Switches the link off, and drops the account's feed and unsent events. When it is switched on again, a new feed
    /// is registered. Fails if the feed's identity could not be deleted.
    CoreResult<> forget_account(ClubNames still_known);

    /// Returns a factory for the recorders of one network thread. The factory and its recorders may outlive this
    /// handle.
    std::unique_ptr<session::LiveFeedRecorderFactory> recorder_factory() const;

private:
    class Thread;

    LiveLinkHandle(UplinkSetting, std::shared_ptr<LiveLinkShared>, std::shared_ptr<LiveFeedShared>,
                   Channel<LiveFeedEnvelope>);

    std::optional<Path> const data_folder_;
    FeedOutlet const outlet_;
    std::unique_ptr<Thread> const thread_;
};

} // namespace app

#pragma once

#include "app/uplink/feed_queue.h"
#include "app/uplink/live_feed.h"
#include "app/uplink/live_link.h"
#include "app/uplink/service_client.h"
#include "app/uplink/uplink_setting.h"

namespace app {

/// The work of the uplink's thread, without its waiting: queues each session's events, registers a feed, posts batches.
class Publisher {
public:
    /// Loads the stored identity and shows its link.
    Publisher(UplinkSetting, std::shared_ptr<LiveFeedShared const>, std::shared_ptr<LiveLinkShared>);

    void take(LiveFeedEnvelope);

    /// When to call `do_due_work` next. After an envelope, or when the link is switched on or off, call it at once.
    std::optional<Instant> next_deadline() const;
    /// Blocks during requests to the service. Switching the link off cancels them.
    void do_due_work();

    /// Drops the account's feed and sessions, and ignores the events that these sessions still send.
    void forget_account();

    /// Whether a published session hasn't sent its `SessionEnded` yet.
    bool awaits_session_end() const;
    /// Posts all queued events at once. After a failure, the session's remaining events are dropped.
    void flush();

private:
    struct FeedSession {
        SessionHeader header;
        FeedQueue queue;
        bool ended = false;
    };

    /// The number of failures in a row, and the earliest time of the next try.
    struct Attempts {
        unsigned failures = 0;
        Instant next_at = {};
    };

    enum class BatchOutcome { Idle, Delivered, Retained, Discarded };

    SecretBytes const* live_token() const;
    bool needs_feed() const;
    LiveServiceClient service(std::stop_token switched_off, std::size_t body_size = 0) const;
    Duration back_off(unsigned& failures) const;
    std::optional<Instant> due_at(FeedSession const&) const;

    void register_feed();
    BatchOutcome write_event_batch(FeedSession&);
    BatchOutcome post(SessionHeader const&, Batch const&);
    BatchOutcome take_failure(LiveRequestError const&, Instant asked_at);

    UplinkSetting const setting_;
    std::shared_ptr<LiveFeedShared const> const feed_;
    std::shared_ptr<LiveLinkShared> const link_;
    Result<std::string> const endpoint_;
    std::optional<SecretBytes> given_token_; ///< From the environment. If set, no feed is registered.
    std::optional<StoredIdentity> identity_;
    bool old_identity_stored_ = false; ///< The file of a signed-out account could not be deleted.

    std::map<std::string, FeedSession> sessions_;
    Attempts batches_;
    Attempts registrations_;
    unsigned refusals_ = 0; ///< How often in a row the service has refused a token.
};

} // namespace app

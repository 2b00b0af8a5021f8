#pragma once

#include "app/uplink/feed_queue.h"
#include "app/uplink/live_feed.h"
#include "app/uplink/live_link.h"
#include "app/uplink/service_client.h"
#include "app/uplink/uplink_setting.h"

namespace app {

/// All that the uplink's thread does but waiting: it queues each session's events, registers a feed and posts batches.
class Publisher {
public:
    /// Loads the stored identity and shows its link.
    Publisher(UplinkSetting, std::shared_ptr<LiveFeedShared const>, std::shared_ptr<LiveLinkShared>);

    void take(LiveFeedEnvelope);

    /// When `do_due_work` has something to do next, unless an envelope comes or the switch is flipped before.
    std::optional<Instant> next_deadline() const;
    /// Blocks while it asks the service, unless the link is switched off.
    void do_due_work();

    /// Goes on as if nothing had been published before. Whatever the account's sessions still say is dropped.
    void forget_account();

    /// Whether the last word of a published session is still to come.
    bool awaits_session_end() const;
    /// Posts what is left without delay. A session's first failure is its last.
    void flush();

private:
    struct FeedSession {
        SessionHeader header;
        FeedQueue queue;
        bool ended = false;
    };

    /// Failures in a row, and the time before which nothing is tried.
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
    std::optional<SecretBytes> given_token_; ///< From the environment. With it no feed is ever registered.
    std::optional<StoredIdentity> identity_;
    bool old_identity_stored_ = false; ///< That of an account that has left could not be deleted.

    std::map<std::string, FeedSession> sessions_;
    Attempts batches_;
    Attempts registrations_;
    unsigned refusals_ = 0; ///< Of tokens, in a row.
};

} // namespace app

#include "app/uplink/uplink.h"

#include "app/uplink/classic_recorder.h"
#include "app/uplink/publisher.h"
#include "app/uplink/sc2_recorder.h"
#include "core/capture/capture_store.h"
#include "system/descriptor.h"
#include "system/thread.h"

#include <future>
#include <thread>

namespace app {
namespace {

/// How long to wait at quit for the sessions' last events. Network threads send them at once, unless one is stuck.
constexpr Duration longest_wait_for_sessions = 1s;

class FeedRecorders final : public session::LiveFeedRecorderFactory {
public:
    explicit FeedRecorders(FeedOutlet outlet) : outlet_(std::move(outlet)) {}

    std::unique_ptr<session::LiveFeedRecorder> sc2_recorder(std::span<sc2::ConversationKey const> rejoined) override
    {
        return new_live_feed_recorder(outlet_, rejoined);
    }

    std::unique_ptr<session::LiveFeedRecorder> recorder_for(ProductKind product,
                                                            std::optional<std::string> account_name) override
    {
        return new_classic_feed_recorder(outlet_, product, std::move(account_name));
    }

private:
    FeedOutlet outlet_;
};

} // namespace

/// Sleeps until an envelope arrives, the link is switched on or off, or the publisher has something to do.
class LiveLinkHandle::Thread {
public:
    Thread(Publisher publisher, LiveFeedShared& feed, Receiver<LiveFeedEnvelope> envelopes, Clock const& clock)
        : publisher_(std::move(publisher)), feed_(feed), envelopes_(std::move(envelopes)), clock_(clock)
    {
        envelopes_.on_news([this] { wake(); });
        thread_ = std::jthread([this] { uplink_main(); });
    }

    /// Tells the thread to post the remaining events and end. Waits for this no longer than `patience`.
    void finish_within(Duration patience)
    {
        closing_ = true;
        wake();
        finished_.get_future().wait_for(patience);
    }

    void forget_account()
    {
        account_has_left_ = true;
        wake();
    }

    void wake() { (void)bell_.sender.send(true); }

private:
    void uplink_main()
    {
        name_this_thread("sc2-uplink");
        while (!closing_) {
            inspect::capture_store().serve_account();
            take_news();
            publisher_.do_due_work();
            sleep();
        }
        await_session_ends();
        publisher_.flush();
        finished_.set_value();
    }

    void take_news()
    {
        take_envelopes();
        if (account_has_left_.exchange(false))
            publisher_.forget_account();
    }

    /// Takes no more envelopes than the channel holds, so that a flood of events can't delay the batches.
    void take_envelopes()
    {
        for (std::size_t taken = 0; taken < channel_capacity; ++taken) {
            auto envelope = envelopes_.try_receive();
            if (!envelope)
                return;
            if (auto const* const event = std::get_if<SessionEvent>(&*envelope))
                feed_.users_under_way -= static_cast<std::ptrdiff_t>(listed_users(event->stamped.event));
            publisher_.take(*std::move(envelope));
        }
    }

    void sleep()
    {
        if (auto const deadline = publisher_.next_deadline())
            (void)bell_.receiver.receive_within(*deadline - clock_.now());
        else
            (void)bell_.receiver.receive();
    }

    void await_session_ends()
    {
        Deadline const deadline(longest_wait_for_sessions);
        do
            take_news();
        while (publisher_.awaits_session_end() && deadline.remaining() > 0s &&
               bell_.receiver.receive_within(deadline.remaining()));
    }

    Channel<bool> bell_ = Channel<bool>::bounded(1);
    Publisher publisher_;
    LiveFeedShared& feed_;
    Receiver<LiveFeedEnvelope> envelopes_;
    Clock const& clock_;
    std::atomic<bool> closing_ = false, account_has_left_ = false;
    std::promise<void> finished_;
    std::jthread thread_;
};

LiveLinkHandle::LiveLinkHandle(UplinkSetting setting, std::shared_ptr<LiveLinkShared> link, bool enabled,
                               ClubNames club_names)
    : LiveLinkHandle(std::move(setting), std::move(link),
                     std::make_shared<LiveFeedShared>(enabled, std::move(club_names)),
                     Channel<LiveFeedEnvelope>::bounded(channel_capacity))
{}

LiveLinkHandle::LiveLinkHandle(UplinkSetting setting, std::shared_ptr<LiveLinkShared> link,
                               std::shared_ptr<LiveFeedShared> feed, Channel<LiveFeedEnvelope> channel)
    : data_folder_(setting.data_folder), outlet_{std::move(channel.sender), feed, setting.clock, setting.random},
      thread_(std::make_unique<Thread>(Publisher(setting, feed, std::move(link)), *feed, std::move(channel.receiver),
                                       setting.clock))
{}

LiveLinkHandle::~LiveLinkHandle()
{
    thread_->finish_within(longest_flush);
    outlet_.shared->set_enabled(false);
}

void LiveLinkHandle::set_enabled(bool on)
{
    outlet_.shared->set_enabled(on);
    thread_->wake();
}

CoreResult<> LiveLinkHandle::forget_account(ClubNames still_known)
{
    outlet_.shared->set_enabled(false);
    outlet_.shared->replace_club_names(std::move(still_known));
    thread_->forget_account();
    return remove_feed_identity(data_folder_);
}

std::unique_ptr<session::LiveFeedRecorderFactory> LiveLinkHandle::recorder_factory() const
{
    return std::make_unique<FeedRecorders>(outlet_);
}

} // namespace app

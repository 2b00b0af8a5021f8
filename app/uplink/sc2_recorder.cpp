/*
 * Feeds the chat events of a session through a model and puts what comes out on a stream. The
 * model follows names and channels even while the stream is off. A roster that the model returns
 * isn't published alone: it calls for a full sync, which the set of pending keys holds back until
 * it is empty.
 */
#include "app/uplink/sc2_recorder.h"

#include "app/uplink/feed_stream.h"
#include "app/uplink/sc2_model.h"

#include <set>
#include <utility>

namespace app {
namespace {

class Sc2FeedRecorder final : public session::LiveFeedRecorder {
public:
    Sc2FeedRecorder(FeedOutlet outlet, std::span<sc2::ConversationKey const> rejoined)
        : stream_(std::move(outlet), ProductKind::StarCraft2), model_(stream_.shared().club_names())
    {
        for (auto const& key : rejoined)
            pending_keys_.insert(key.text());
        stream_.ensure_started();
    }

    void on_chat_event(sc2::Sc2ChatEvent const& event) override
    {
        // Stored in the shared state too, so that a recorder made later starts with this name.
        if (auto const* const club = std::get_if<sc2::chat::ClubDetails>(&event); club && club->name)
            stream_.shared().learn_club_name(club->club_id, *club->name);
        auto outcome = model_.apply_chat_event(event, stream_.is_on());
        if (!outcome)
            return;
        if (auto const* const first_roster = std::get_if<feed::Roster>(&*outcome)) {
            pending_keys_.erase(first_roster->channel.key);
            // With public:1 and club:7 pending, the roster of public:1 sends nothing yet. A
            // channel that was never pending erases nothing, and syncs at once if the set is
            // empty.
            if (pending_keys_.empty())
                full_sync();
        } else {
            stream_.publish(*std::move(outcome));
        }
    }

    void conversation_left(std::uint8_t slot) override
    {
        if (auto channel = model_.forget_channel(slot))
            stream_.publish(feed::Left{*std::move(channel)});
    }

    void conversation_joined(sc2::ConversationKey const& key) override
    {
        // `erase` returns 0 for a key that isn't pending, so a repeated call causes no second
        // sync.
        if (pending_keys_.erase(key.text()) && pending_keys_.empty())
            full_sync();
    }

    void settle_pending_conversations() override
    {
        if (!std::exchange(pending_keys_, {}).empty())
            full_sync();
    }

    void apply_snapshot(std::span<sc2::Sc2ChatEvent const> rosters) override
    {
        if (rosters.empty() || !stream_.is_on())
            return;
        // The outcomes can be dropped, since the sync below sends all complete rosters anyway.
        for (auto const& roster : rosters)
            model_.apply_chat_event(roster, true);
        full_sync();
    }

    void heartbeat() override
    {
        // A restarted stream begins a new session, which needs the rosters again.
        if (!stream_.awaits_restart())
            stream_.heartbeat();
        else if (stream_.ensure_started())
            full_sync();
    }

    void end_session() override { stream_.end(); }

private:
    void full_sync()
    {
        auto rosters = model_.snapshot();
        if (rosters.empty() || !stream_.ensure_started())
            return;
        stream_.publish(feed::SyncStarted{});
        for (auto& roster : rosters)
            stream_.publish(std::move(roster));
        stream_.publish(feed::SessionSynced{});
    }

    // Must stay above `model_`, whose initializer reads the club names through the stream.
    FeedStream stream_;
    LiveFeedModel model_;
    std::set<std::string> pending_keys_; ///< Conversations that the first full sync still waits for.
};

} // namespace

std::unique_ptr<session::LiveFeedRecorder> new_live_feed_recorder(FeedOutlet outlet,
                                                                  std::span<sc2::ConversationKey const> rejoined)
{
    return std::make_unique<Sc2FeedRecorder>(std::move(outlet), rejoined);
}

} // namespace app

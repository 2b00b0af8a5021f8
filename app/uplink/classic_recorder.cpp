/*
 * Feeds session reports through a model into a stream, and bridges the times when the link is off.
 * Reports, lines and departures go through `catch_up`, which publishes what was held back, so that
 * later events find the right channel. Of the reports, the newest per slot is held; departures
 * queue up as finished events; chat lines are dropped.
 */
#include "app/uplink/classic_recorder.h"

#include "app/uplink/classic_model.h"
#include "app/uplink/feed_stream.h"

#include <utility>

namespace app {
namespace {

/// Remastered and Warcraft III sessions report a channel only when it changes. While the link is off, the recorder
/// keeps each channel's last report: without it, messages after switching on would be lost or published under the
/// previous channel.
template <class Model, class Report>
class ClassicFeedRecorder : public session::LiveFeedRecorder {
public:
    ClassicFeedRecorder(FeedOutlet outlet, ProductKind product, Model model)
        : stream_(std::move(outlet), product), model_(std::move(model))
    {}

    void heartbeat() override
    {
        // Asked first, because `catch_up` restarts the stream. A restart takes the place of the
        // heartbeat.
        bool const restarts = stream_.awaits_restart();
        catch_up();
        if (!restarts)
            stream_.heartbeat();
    }

    void end_session() override { stream_.end(); }

protected:
    void take_report(std::uint8_t slot, Report const& report)
    {
        // The new report replaces the one held for this slot, which `catch_up` would otherwise
        // publish first.
        missed_reports_.erase(slot);
        if (catch_up())
            emit_events(model_.project(report));
        else
            missed_reports_.emplace(slot, report);
    }

    void take_line(auto const& line)
    {
        if (catch_up())
            if (auto event = model_.project(line))
                stream_.publish(*std::move(event));
    }

    void take_departure(std::uint8_t slot, auto const& departure)
    {
        missed_reports_.erase(slot);
        // Runs even with the link off, because the model has to forget the channel and still knows
        // its key. A channel that was entered and left in the meantime is unknown to the model and
        // leaves no trace.
        if (auto left = model_.project(departure))
            missed_departures_.push_back(*std::move(left));
        catch_up();
    }

private:
    /// Publishes what was missed while the link was off. Returns whether the link is on.
    bool catch_up()
    {
        if (!stream_.is_on())
            return false;
        if (stream_.awaits_restart()) {
            // A new feed session has no rosters yet, so the next reports have to be complete.
            model_.forget_syncs();
            stream_.ensure_started();
        }
        // Departures go first, since a held report may be of a new channel in the slot just left.
        emit_events(std::exchange(missed_departures_, {}));
        for (auto const& [slot, report] : std::exchange(missed_reports_, {}))
            emit_events(model_.project(report));
        return true;
    }

    void emit_events(LiveFeedEvents events)
    {
        for (auto& event : events)
            stream_.publish(std::move(event));
    }

    FeedStream stream_;
    Model model_;
    std::map<std::uint8_t, Report> missed_reports_;
    LiveFeedEvents missed_departures_;
};

struct ScrFeedRecorder final : ClassicFeedRecorder<ScrFeedModel, scr::ScrChannelSnapshot> {
    static constexpr std::uint8_t only_slot = 0;

    using ClassicFeedRecorder::ClassicFeedRecorder;

    // Leaving is a flag in the snapshot, so the last report covers it too.
    void on_scr_channel_snapshot(scr::ScrChannelSnapshot const& channel) override { take_report(only_slot, channel); }
    void on_scr_chat_message(scr::ScrChatMessage const& message) override { take_line(message); }
};

struct Wc3FeedRecorder final : ClassicFeedRecorder<Wc3FeedModel, wc3::Wc3ChannelRoster> {
    using ClassicFeedRecorder::ClassicFeedRecorder;

    void on_wc3_channel_members(wc3::Wc3ChannelRoster const& roster) override { take_report(roster.slot, roster); }

    void on_wc3_activity(wc3::Wc3Activity const& activity) override
    {
        if (auto const* const left = std::get_if<wc3::Wc3Activity::ChannelLeft>(&activity.what))
            take_departure(left->slot, activity);
        else
            take_line(activity);
    }
};

} // namespace

std::unique_ptr<session::LiveFeedRecorder> new_classic_feed_recorder(FeedOutlet outlet, ProductKind product,
                                                                     std::optional<std::string> own_battle_tag)
{
    // Other products get the Warcraft III recorder, which has no use for the battle tag.
    if (product == ProductKind::Remastered)
        return std::make_unique<ScrFeedRecorder>(std::move(outlet), product, ScrFeedModel(std::move(own_battle_tag)));
    return std::make_unique<Wc3FeedRecorder>(std::move(outlet), product, Wc3FeedModel());
}

} // namespace app

/*
 * Carries out update commands one after another and reports the results as events. The state
 * decides what Proceed does: an offered item is downloaded and staged, and a staged update is
 * handed over by a further Proceed. Errors travel up to carry_out, which alone turns them into
 * events. When the orders end, an update that is still staged is removed.
 */
#include "updater/worker.h"

#include "updater/download.h"
#include "updater/hand_off.h"
#include "updater/working_folders.h"

namespace updater {
namespace {

// The first alternative of the state, and so the one a new worker starts in.
struct Idle {};
// Holds no folder, so drop_offer leaves the staged files alone once they have been handed over.
struct HandedOver {};
using UpdateWorkerState = std::variant<Idle, AppcastItem, StagedUpdate, HandedOver>;

class Worker {
public:
    Worker(UpdaterConfig const& config, EventSender const& events) : config_(config), events_(events) {}

    void carry_out(Order const& order)
    {
        // Commands other than Check and Proceed count as a dismissal.
        auto const outcome = order.command == UpdateCommand::Check     ? check_for_update(order.cancel)
                             : order.command == UpdateCommand::Proceed ? proceed(order.cancel)
                                                                       : dismiss();
        if (!outcome && outcome.error().kind == UpdateError::Cancelled)
            tell(UpdateEvent::Dismissed{});
        else if (!outcome)
            tell(UpdateEvent::Error{outcome.error().to_string()});
    }

    void drop_offer()
    {
        // Must come before the assignment below, which destroys the update that `staged` points
        // to.
        if (auto const* const staged = std::get_if<StagedUpdate>(&state_))
            remove_staging_folder(staged->staging_directory, config_.cache_directory);
        state_ = Idle{};
    }

private:
    UpdateResult<> tell(auto event)
    {
        // Returning success lets a command end with `return tell(...)`.
        events_.send({std::move(event)});
        return {};
    }

    UpdateResult<> check_for_update(std::stop_token const& cancel)
    {
        // A check never replaces an offer or a staged update, whose folder would otherwise be
        // forgotten.
        if (!std::holds_alternative<Idle>(state_))
            return tell(UpdateEvent::Focus{});
        tell(UpdateEvent::Checking{});
        auto const feed = TRY(download_feed(config_, cancel));
        auto const items = TRY(parse_appcast(feed, config_.platform));
        auto const* const item = select_update_item(items, config_.current_build, config_.system_version);
        if (!item)
            return tell(
                UpdateEvent::NotFound{"Ombrivantel " + config_.current_version + " is the newest available version."});
        // Keeps a copy, since the list of items ends with this call.
        state_ = *item;
        return tell(UpdateEvent::Available{item->display_version, item->title, item->notes, item->notes_format,
                                           item->artifact.content_length});
    }

    UpdateResult<> proceed(std::stop_token const& cancel)
    {
        if (auto const* const offer = std::get_if<AppcastItem>(&state_))
            return fetch_and_stage(*offer, cancel);
        if (auto const* const staged = std::get_if<StagedUpdate>(&state_))
            return install(*staged, cancel);
        if (std::holds_alternative<HandedOver>(state_))
            return tell(UpdateEvent::Focus{});
        return refuse(UpdateError::WrongState, "no update has been selected");
    }

    /// Drops the offer even after a failure: the user has to check for updates again.
    UpdateResult<> fetch_and_stage(AppcastItem offer, std::stop_token const& cancel)
    {
        // Destroys the item in the state, which is why `offer` is passed by value.
        state_ = Idle{};
        auto const archive = TRY(download_update(config_, offer, events_, cancel));
        state_ = TRY(stage_update(config_, offer, archive, events_, cancel));
        return {};
    }

    /// After a failure the update stays staged, so that the user can try again.
    UpdateResult<> install(StagedUpdate const& staged, std::stop_token const& cancel)
    {
        TRY(hand_off_install(config_, staged, cancel));
        // `staged` refers into the state, so it must not be used after this line.
        state_ = HandedOver{};
        tell(UpdateEvent::Installing{});
        return tell(UpdateEvent::QuitRequested{});
    }

    UpdateResult<> dismiss()
    {
        drop_offer();
        return tell(UpdateEvent::Dismissed{});
    }

    UpdaterConfig const& config_;
    EventSender const& events_;
    UpdateWorkerState state_;
};

} // namespace

void run_update_worker(UpdaterConfig const& config, Receiver<Order> orders, EventSender const& events)
{
    Worker worker(config, events);
    // An empty order means that the channel has closed.
    for (auto order = orders.receive(); order && order->command < UpdateCommand::Shutdown; order = orders.receive())
        worker.carry_out(*order);
    worker.drop_offer();
}

} // namespace updater

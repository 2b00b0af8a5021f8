/*
 * Prepares the view for its first frame, either with samples or with live sessions. Live, the
 * stored tabs come first, then the update engine if there is one, then a worker for each game. The
 * connection is requested last, when its worker exists.
 */
#include "app/sessions/start_up.h"

#include "app/sessions/connection.h"
#include "app/sessions/preview.h"

namespace app {
namespace {

void restore_tabs(OmbrivantelView& view)
{
    auto& ui = view.sc2_ui;
    auto const group_names = view.preferences.load_group_names();
    for (auto& key : view.preferences.load_open_channels()) {
        auto& channel = ui.channels.emplace_back(std::move(key), ui.next_tab_id++);
        // A tab starts with the title that its key gives it. A group's tab takes the stored name
        // instead, if one is known for its id.
        if (auto const* club = channel.key.get_if<ConversationKey::Club>(); club && group_names.contains(club->id))
            channel.title = group_names.at(club->id);
    }
}

} // namespace

OmbrivantelView& start_up(OmbrivantelView& view)
{
    if (!view.switches.live_mode) {
        fill_preview(view);
        return view;
    }
    restore_tabs(view);
    view.live_link->set_status_text("This version of Ombrivantel can't publish a Live link.");
    if (view.surroundings.start_update_engine)
        view.update_engine = view.surroundings.start_update_engine();
    // Every session gets its worker, though just StarCraft II is connected here.
    for (auto& session : view.sessions)
        session.worker = view.surroundings.start_session(session.product);
    reconnect(view, ProductKind::StarCraft2);
    view.connecting_product = ProductKind::StarCraft2;
    return view;
}

} // namespace app

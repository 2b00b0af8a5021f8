/*
 * Takes a view from construction to its first connection. `start_up` starts the surfaces and the
 * live link, and a preview stops there with sample data. A live client goes on to the update
 * engine, the sweep of temporary files and a worker for each game, then runs the startup update
 * check if it has an engine or connects the leading game if not.
 */
#include "app/root/start_up.h"

#include "app/root/preview.h"
#include "app/sessions/connection.h"
#include "app/sessions/update_check.h"
#include "app/uplink/uplink.h"
#include "system/files.h"

namespace app {
namespace {

void start_live_link(OmbrivantelView& view)
{
    if (auto const& setting = view.surroundings.uplink)
        view.uplink = std::make_unique<LiveLinkHandle>(*setting, view.live_link, view.settings.live_uplink_enabled,
                                                       view.preferences.load_group_names());
}

Recorders recorders_of(OmbrivantelView const& view)
{
    return view.uplink ? view.uplink->recorder_factory() : std::make_unique<session::LiveFeedRecorderFactory>();
}

} // namespace

OmbrivantelView& start_up(OmbrivantelView& view)
{
    for (auto const& surface : view.surfaces)
        surface.start(view);
    // Has to precede the workers, because `recorders_of` takes their recorder factory from
    // `view.uplink`.
    start_live_link(view);
    if (!view.switches.live_mode) {
        fill_preview(view);
        return view;
    }

    if (view.surroundings.start_update_engine)
        view.update_engine = view.surroundings.start_update_engine();
    if (auto const& folder = view.surroundings.data_folder)
        files::sweep_temporaries(*folder);
    for (auto& session : view.sessions)
        session.worker = view.surroundings.start_session(session.product, recorders_of(view));
    if (view.update_engine) {
        start_startup_check(view);
    } else {
        connect(view, leading_product);
        // `connect` doesn't record this itself, and `serve_connection_queue` would otherwise not
        // wait for this game.
        view.connecting_product = leading_product;
    }
    return view;
}

} // namespace app

#include "app/root/start_up.h"

#include "app/root/preview.h"
#include "app/sessions/connection.h"
#include "system/files.h"

namespace app {

OmbrivantelView& start_up(OmbrivantelView& view)
{
    for (auto const& surface : view.surfaces)
        surface.start(view);
    if (!view.switches.live_mode) {
        fill_preview(view);
        return view;
    }

    view.live_link->set_status_text("This version of Ombrivantel can't publish a Live link.");
    if (view.surroundings.start_update_engine)
        view.update_engine = view.surroundings.start_update_engine();
    if (auto const& folder = view.surroundings.data_folder)
        files::sweep_temporaries(*folder);
    for (auto& session : view.sessions)
        session.worker = view.surroundings.start_session(session.product);
    reconnect(view, leading_product);
    view.connecting_product = leading_product;
    return view;
}

} // namespace app

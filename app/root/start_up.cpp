#include "app/root/start_up.h"

#include "app/root/preview.h"
#include "app/sessions/connection.h"
#include "app/sessions/update_check.h"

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
    for (auto& session : view.sessions)
        session.worker = view.surroundings.start_session(session.product);
    if (view.update_engine) {
        start_startup_check(view);
    } else {
        reconnect(view, leading_product);
        view.connecting_product = leading_product;
    }
    return view;
}

} // namespace app

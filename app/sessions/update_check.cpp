#include "app/sessions/update_check.h"

#include "app/sessions/notices.h"
#include "system/trace.h"

#include <fmt/core.h>

namespace app {

void request_update_check(OmbrivantelView& view)
{
    trace_line(fmt::format("manual update check requested: warning={} connection={} update={} overlay={}",
                           view.warning_notice.has_value(), view.active_session().status.connection_modal_open,
                           view.update_dialog.visible, view.shell_overlay.present()));
    if (view.update_dialog.visible)
        return;
    if (view.switches.preview_update)
        view.update_dialog.visible = true;
    else
        show_plain_notice(view, "Software update", "Automatic updates are available in packaged application builds.");
}

} // namespace app

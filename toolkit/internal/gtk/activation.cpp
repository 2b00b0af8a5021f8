#include "toolkit/internal/gtk/activation.h"

#include <gdk/wayland/gdkwayland.h>
#include <gdk/x11/gdkx.h>

namespace toolkit {

void give_display_activation(std::string const& token)
{
    GdkDisplay* display = gdk_display_get_default();
    if (GDK_IS_WAYLAND_DISPLAY(display))
        gdk_wayland_display_set_startup_notification_id(display, token.c_str());
    else if (GDK_IS_X11_DISPLAY(display))
        gdk_x11_display_set_startup_notification_id(display, token.c_str());
    // X11 shows a busy cursor while a process starts. The process that passed on the token opens no window, so without
    // this call the cursor would stay until a timeout.
    gdk_display_notify_startup_complete(display, token.c_str());
}

} // namespace toolkit

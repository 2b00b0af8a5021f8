#pragma once

#include <gtk/gtk.h>

namespace bench {

/// Shows an undecorated GTK window of the client's initial size, with only `content` in it. Runs until the process is
/// killed.
[[noreturn]] inline void show_bare_window(char const* title, GtkWidget* (*content)() = nullptr)
{
    gtk_init();
    auto* const window = GTK_WINDOW(gtk_window_new());
    gtk_window_set_title(window, title);
    gtk_window_set_default_size(window, 1180, 780);
    gtk_window_set_decorated(window, false);
    if (content)
        gtk_window_set_child(window, content());
    gtk_window_present(window);
    for (;;)
        g_main_context_iteration(nullptr, true);
}

} // namespace bench

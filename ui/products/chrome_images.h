#pragma once

#include "toolkit/image.h"

namespace ui {

/// The images of the window's chrome. Each is loaded when it is first drawn.
struct ChromeImages {
    static ChromeImages load();

    toolkit::Image top_nav_background;
    toolkit::Image top_nav_divider;
    toolkit::Image top_nav_selected;
    toolkit::Image top_nav_selected_line;
    toolkit::Image top_nav_selected_line_glow;
    toolkit::Image top_nav_selected_orange;
    toolkit::Image top_nav_selected_line_orange;
    toolkit::Image top_nav_selected_line_glow_orange;
    toolkit::Image top_nav_selected_pink;
    toolkit::Image top_nav_selected_line_pink;
    toolkit::Image top_nav_selected_line_glow_pink;

    toolkit::Image portrait_frame;
    toolkit::Image friend_placeholder;
    toolkit::Image tooltip_fill;

    toolkit::Image status_available;
    toolkit::Image status_away;
    toolkit::Image status_busy;
    toolkit::Image status_in_game;
    toolkit::Image status_offline;
};

/// Returns the images, which all views share.
ChromeImages const& chrome_images();

} // namespace ui

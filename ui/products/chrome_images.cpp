/*
 * Ties each image of the window's chrome to its asset path and keeps one set of them for the whole
 * program. `load` builds the set, and `chrome_images` calls it on first use and hands out the same
 * object from then on.
 */
#include "ui/products/chrome_images.h"

namespace ui {

ChromeImages ChromeImages::load()
{
    using toolkit::asset;
    // The initialisers must follow the order of declaration, and a member left out would silently
    // become an empty image. As loading waits for the first drawing, a mistyped path does not show
    // up here.
    return {
        .top_nav_background = asset("images/curated/controls/top-nav-background.png"),
        .top_nav_divider = asset("images/curated/controls/top-nav-divider.png"),
        .top_nav_selected = asset("images/curated/controls/top-nav-selected.png"),
        .top_nav_selected_line = asset("images/curated/controls/top-nav-selected-line.png"),
        .top_nav_selected_line_glow = asset("images/curated/controls/top-nav-selected-line-glow.png"),
        .top_nav_selected_orange = asset("images/curated/controls/top-nav-selected-orange.png"),
        .top_nav_selected_line_orange = asset("images/curated/controls/top-nav-selected-line-orange.png"),
        .top_nav_selected_line_glow_orange = asset("images/curated/controls/top-nav-selected-line-glow-orange.png"),
        .top_nav_selected_pink = asset("images/curated/controls/top-nav-selected-pink.png"),
        .top_nav_selected_line_pink = asset("images/curated/controls/top-nav-selected-line-pink.png"),
        .top_nav_selected_line_glow_pink = asset("images/curated/controls/top-nav-selected-line-glow-pink.png"),
        .portrait_frame = asset("images/nine-patch/portraits/frame.png"),
        .friend_placeholder = asset("images/icons/friend-placeholder.png"),
        .tooltip_fill = asset("images/settings/tooltip-fill.png"),
        .status_available = asset("images/icons/status-available.png"),
        .status_away = asset("images/icons/status-away.png"),
        .status_busy = asset("images/icons/status-busy.png"),
        .status_in_game = asset("images/icons/status-in-game.png"),
        .status_offline = asset("images/icons/status-offline.png"),
    };
}

ChromeImages const& chrome_images()
{
    // A local static is initialised once, even if several threads arrive together, so the returned
    // reference stays valid until the program shuts down.
    static auto const images = ChromeImages::load();
    return images;
}

} // namespace ui

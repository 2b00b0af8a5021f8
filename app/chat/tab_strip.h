#pragma once

#include "app/chat/tabs.h"
#include "ui/products/tabs/channel_tabs.h"

namespace app {

/// A tab of a `TabSet`, as shown in the strip.
struct TabLabel {
    TabId tab_id;
    std::string_view title;
    bool unread = false;
    ui::TabKind kind = ui::TabKind::Channel;
    bool drawn = true;
};

/// The tab strip of a `TabSet` in a top bar. Handles hovering, selecting, dragging and closing.
struct TabStrip {
    TabMotion& motion; ///< Listeners keep a reference, so the object must not move.
    std::vector<TabLabel> labels;
    std::size_t selected = 0;
    ui::TabStyle style;
    float left = 0;
    float right_reserved = 0; ///< The width of the buttons at the bar's right end.

    toolkit::Fn<void(std::size_t position)> on_select;
    /// Called with the neighbour of the selected tab when the selected tab begins to close.
    toolkit::Fn<void(std::size_t position)> on_fall_back;
    toolkit::Fn<void(ui::TabMove)> on_move;
    toolkit::Listener on_add;

    /// Adds the tabs to the bar, followed by an area for dragging the window.
    toolkit::Element fill(toolkit::Element bar, toolkit::Window const&) const;
};

} // namespace app

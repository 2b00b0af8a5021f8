#pragma once

#include "app/chat/tabs.h"
#include "ui/products/tabs/channel_tabs.h"

namespace app {

/// One of a `TabSet`'s tabs, as its strip shows it.
struct TabLabel {
    TabId tab_id;
    std::string_view title;
    bool unread = false;
    ui::TabKind kind = ui::TabKind::Channel;
    bool drawn = true;
};

/// The strip of a `TabSet` in a top bar, with what the pointer does to it: hovering, selecting, dragging and closing.
struct TabStrip {
    TabMotion& motion; ///< It stays where it is.
    std::vector<TabLabel> labels;
    std::size_t selected = 0;
    ui::TabStyle style;
    float left = 0;
    float right_reserved = 0; ///< The width of the bar that belongs to the buttons at its end.

    toolkit::Fn<void(std::size_t position)> on_select;
    /// Shows the neighbour of the selected tab when that begins to close.
    toolkit::Fn<void(std::size_t position)> on_fall_back;
    toolkit::Fn<void(ui::TabMove)> on_move;
    toolkit::Listener on_add;

    /// Adds to the bar the tabs, and behind them the room that the window is dragged by.
    toolkit::Element fill(toolkit::Element bar, toolkit::Window const&) const;
};

} // namespace app

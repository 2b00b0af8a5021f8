#pragma once

#include "ui/products/tabs/tab_visual.h"

#include <limits>
#include <vector>

namespace ui {

struct TabHover {
    float overflow = 0; ///< of the title, in pixels
    bool hovered = false;
};

/// One tab in this frame. The caller computes all animated values.
struct ChannelTabItem {
    uint64_t tab_id = 0; ///< also the payload of its drag
    std::string_view title;
    TabKind kind = TabKind::Channel;
    bool selected = false;
    bool hovered = false;
    bool unread = false;

    SelectionArt art;
    float title_offset = 0;
    float x_shift = 0;           ///< sideways shift that makes way for a dragged tab
    std::optional<float> drag_x; ///< distance from the resting place; only set while this tab is dragged
    /// Progress from 0 to 1 while the tab closes. A closing tab ignores clicks.
    std::optional<float> closing;

    toolkit::Listener on_press;
    toolkit::Listener on_click;
    toolkit::Fn<void(TabHover)> on_hover;
    toolkit::Listener on_close; ///< if set, the tab has a "×"
};

/// The strip of conversation tabs in a top bar. If the tabs need more than `room`, the strip scrolls: with the wheel,
/// while a tab is dragged past an edge, and to a newly selected tab. The "+" always stays in view.
struct ChannelTabs {
    std::vector<ChannelTabItem> tabs;
    toolkit::Listener on_add; ///< if set, the strip has a "+"
    float x_offset = 0;       ///< where the strip starts in its parent
    float room = std::numeric_limits<float>::infinity();
    TabStyle style = TabStyle::StarCraft2;
    /// The position of the click that last closed a tab. Another click there closes the next tab.
    std::optional<toolkit::Point> closed_at;
    /// Called when the strip has scrolled by `way`. The caller then has to correct the `drag_x` of the dragged tab.
    toolkit::Fn<void(float way)> on_scroll_under_drag;

    /// Where the strip ends in its parent.
    float right() const;
    toolkit::Element render() const;
};

} // namespace ui

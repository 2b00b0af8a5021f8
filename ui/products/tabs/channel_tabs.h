#pragma once

#include "ui/products/tabs/tab_visual.h"

#include <limits>
#include <vector>

namespace ui {

struct TabHover {
    float overflow = 0; ///< of the title, in pixels
    bool hovered = false;
};

/// One tab in this frame. Whatever moves is animated by the caller.
struct ChannelTabItem {
    uint64_t tab_id = 0; ///< also the payload of its drag
    std::string_view title;
    TabKind kind = TabKind::Channel;
    bool selected = false;
    bool hovered = false;
    bool unread = false;

    SelectionArt art;
    float title_offset = 0;
    float x_shift = 0;           ///< making way for a dragged tab
    std::optional<float> drag_x; ///< from its place of rest, while it is the dragged one
    /// Towards 1, when it has gone. With it, the tab takes no clicks.
    std::optional<float> closing;

    toolkit::Listener on_press;
    toolkit::Listener on_click;
    toolkit::Fn<void(TabHover)> on_hover;
    toolkit::Listener on_close; ///< with it comes a "×"
};

/// The strip of conversation tabs in a top bar. When it needs more than its room it turns compact: it scrolls with
/// the wheel or under a tab that is dragged past its edge, brings the selected tab into view, and keeps the "+" whole.
struct ChannelTabs {
    std::vector<ChannelTabItem> tabs;
    toolkit::Listener on_add; ///< with it comes a "+"
    float x_offset = 0;       ///< where the strip starts in its parent
    float room = std::numeric_limits<float>::infinity();
    TabStyle style = TabStyle::StarCraft2;
    /// Where the pointer has closed a tab. If it rests there, its next click is for the tab that has slid under it.
    std::optional<toolkit::Point> closed_at;
    /// The strip has moved on by this much under the dragged tab, whose `drag_x` has to make up for it.
    toolkit::Fn<void(float way)> on_scroll_under_drag;

    /// Where the strip ends in its parent.
    float right() const;
    toolkit::Element render() const;
};

} // namespace ui

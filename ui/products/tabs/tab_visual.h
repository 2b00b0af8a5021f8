#pragma once

#include "toolkit/text.h"

#include <string>

namespace ui {

/// StarCraft II tabs are made of images from the game. The gold tabs of Warcraft III are painted.
enum class TabStyle : uint8_t { StarCraft2, Gold };

/// The colour of a StarCraft II tab.
enum class TabKind : uint8_t { Channel, Pink, Group };

/// How far the three layers of the selection art have faded in.
struct SelectionArt {
    float panel_opacity = 1, line_opacity = 1, glow_opacity = 1;
};

/// The inside of a tab: its art and its title. It covers its parent.
struct TabVisual {
    std::string title; ///< as it is drawn
    float width = 0;
    TabStyle style = TabStyle::StarCraft2;
    TabKind kind = TabKind::Channel;
    bool selected = false;
    bool after_first = false;
    bool unread = false;
    SelectionArt art;
    toolkit::Color title_color;
    float title_offset = 0; ///< how far a title that overflows is scrolled

    /// The number of pixels by which the title is too long for the tab.
    float title_overflow() const;
    toolkit::Element render() const;
};

} // namespace ui

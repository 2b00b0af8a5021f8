#pragma once

#include "ui/products/sc2/tooltips.h"

namespace ui::sc2 {

/// The framed column that lists a conversation's people. Header and list each cover a box of their own.
struct RosterPanel {
    toolkit::Element header;
    toolkit::Element list;
    std::vector<toolkit::Element> children; ///< lie over both
    toolkit::Length width = toolkit::pct(100);
    bool outlined = false;
    toolkit::Fn<void(bool)> on_hover;

    toolkit::Element render() const;
};

/// The conversation's title and head count above the list.
struct RosterHeader {
    toolkit::Id id;
    std::string title;
    std::string subtitle;
    bool accented = false; ///< the roster has the focus, or a filter
    std::optional<ChannelTooltip> channel_tooltip;
    toolkit::Listener on_activate;
    toolkit::Listener on_clear; ///< with it comes a "×", whose click goes no further

    toolkit::Element render() const;
};

} // namespace ui::sc2

#pragma once

#include "toolkit/image.h"

namespace ui::sc2 {

/// The whole window: the top bar, the chat beside the roster, and the composer, over a background picture.
struct ChannelWorkspace {
    toolkit::Element header;
    toolkit::Image background;
    toolkit::Element chat;
    toolkit::Element roster;
    toolkit::Element footer;

    /// Covers the parent.
    toolkit::Element render() const;
};

/// The column that holds the transcript and what floats over it.
toolkit::Element chat_panel();

/// Cross-fades from `previous`, if there is one, to `current`. Both cover the parent.
toolkit::Element crossfade_slot(toolkit::Element current, toolkit::Element previous, float progress);

} // namespace ui::sc2

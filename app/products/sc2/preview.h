#pragma once

#include "app/products/sc2/model/channel_member.h"

// The invented people and lines of the design previews.

namespace app {

struct OmbrivantelView;

/// One of five; 0 is the user.
ChannelMember preview_member(std::size_t index);

/// Fills the window with the samples that the view's switches ask for.
void fill_sc2_preview(OmbrivantelView&);

} // namespace app

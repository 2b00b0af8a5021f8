#pragma once

#include "app/products/sc2/model/channel_member.h"

// The sample people and chat lines of the design previews.

namespace app {

struct OmbrivantelView;

/// `index` is 0 to 4. Person 0 is the user.
ChannelMember preview_member(std::size_t index);

/// Fills the StarCraft II window with the samples that the preview switches in `view.switches` select.
void fill_sc2_preview(OmbrivantelView&);

} // namespace app

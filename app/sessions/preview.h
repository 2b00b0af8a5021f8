#pragma once

#include "app/state/client_view.h"

// The invented people and lines of the design previews.

namespace app {

/// One of five; 0 is the user.
ChannelMember preview_member(std::size_t index);

/// Opens the update dialog on an offer whose notes have every kind of block. The design board stays uncovered.
void offer_sample_update(OmbrivantelView&);

/// Fills the sessions with the samples that the view's switches ask for.
void fill_preview(OmbrivantelView&);

} // namespace app

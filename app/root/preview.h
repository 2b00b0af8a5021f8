#pragma once

#include "app/state/client_view.h"

// What the design previews show beside the games' own samples.

namespace app {

/// Opens the update dialog on an offer whose notes have every kind of block. The design board stays uncovered.
void offer_sample_update(OmbrivantelView&);

/// Opens the overlays and dialogs that the view's switches ask for.
void fill_preview(OmbrivantelView&);

} // namespace app

#pragma once

#include "app/state/client_view.h"

// Sample content of the design previews, in addition to each game's own samples.

namespace app {

/// Opens the update dialog with release notes that contain every kind of Markdown block. The design board shows no
/// dialog.
void offer_sample_update(OmbrivantelView&);

/// Opens the overlays and dialogs that the view's switches ask for.
void fill_preview(OmbrivantelView&);

} // namespace app

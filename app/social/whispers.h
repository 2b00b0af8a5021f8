#pragma once

#include "app/state/client_view.h"

namespace app {

/// Enter in the open whisper conversation. One that is too long stays, and a notice says so.
void submit_whisper(OmbrivantelView&);

} // namespace app

#pragma once

#include "app/state/client_view.h"

namespace app {

/// Answers whether the key was taken.
bool handle_wc3_key(OmbrivantelView&, toolkit::Event const&);

} // namespace app

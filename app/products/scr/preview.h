#pragma once

#include "app/state/client_view.h"

namespace app {

/// Shows StarCraft: Remastered with a sample channel and an open friends panel.
void show_remastered_social(OmbrivantelView&);

} // namespace app

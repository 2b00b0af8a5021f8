#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

namespace app {

/// Applies an event of the StarCraft II chat session to the state. Returns whether there is anything new to draw.
bool apply_chat_event(OmbrivantelView&, sc2::Sc2ChatEvent);

} // namespace app

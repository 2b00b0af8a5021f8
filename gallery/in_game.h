#pragma once

#include "app/state/client_view.h"

namespace gallery {

/// The client, connected and within a game, with whatever `open` lays above it.
toolkit::View in_game(ProductKind, void (*open)(app::OmbrivantelView&));

} // namespace gallery

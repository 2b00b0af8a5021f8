#pragma once

#include "app/testing/staged_chat.h"

namespace gallery {

/// Shows the connected client in a game, with the dialog or panel that `open` opens.
toolkit::View in_game(ProductKind, void (*open)(app::OmbrivantelView&));

/// Shows the game that `stage` selects, with the given chat background or the usual one.
std::function<toolkit::View()> staged(void (*stage)(app::StagedChat&), std::optional<std::size_t> background = {});

} // namespace gallery

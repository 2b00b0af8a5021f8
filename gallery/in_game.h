#pragma once

#include "app/testing/staged_chat.h"

namespace gallery {

/// The client, connected and within a game, with whatever `open` lays above it.
toolkit::View in_game(ProductKind, void (*open)(app::OmbrivantelView&));

/// The game that `stage` turns to, before one of the chat backgrounds.
std::function<toolkit::View()> staged(void (*stage)(app::StagedChat&), std::optional<std::size_t> background = {});

} // namespace gallery

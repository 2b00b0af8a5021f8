#pragma once
#include "core/classic/game.h"

namespace classic {

/// One fictional game for each dialect.
inline constexpr ClassicGame aurora_game{.product = ProductKind::Remastered,
                                         .dialect = Dialect::Aurora,
                                         .name = "Old",
                                         .title_id = 21297,
                                         .application_version = 65559,
                                         .client_version = "1.0.0.0",
                                         .path_suffix = "/old"};

inline constexpr ClassicGame bgs_game{.product = ProductKind::Warcraft3,
                                      .dialect = Dialect::Bgs,
                                      .name = "New",
                                      .error_prefix = "New: ",
                                      .title_id = 22323,
                                      .application_version = 131072,
                                      .client_version = "2",
                                      .session_key_size = 3,
                                      .path_suffix = "/new",
                                      .ticket_size = 3};

} // namespace classic

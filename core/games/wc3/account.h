#pragma once
#include "core/bgs/json/checks.h"

namespace wc3 {

/// Returns the Warcraft III game account; if there are several, the one in the connected region.
CoreResult<bgs::json::GameAccountRef> select_game_account(std::span<bgs::json::GameAccountRef const>,
                                                          std::optional<std::uint32_t> connected_region);

} // namespace wc3

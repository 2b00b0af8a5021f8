#pragma once
#include "core/games/sc2/toon.h"

#include <nlohmann/json_fwd.hpp>

namespace sc2 {

/// The name as the protocol viewer shows it.
nlohmann::ordered_json toon_full_name_json_value(ToonFullName const&);

} // namespace sc2

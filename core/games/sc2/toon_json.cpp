#include "core/games/sc2/toon_json.h"

#include <nlohmann/json.hpp>

namespace sc2 {

nlohmann::ordered_json toon_full_name_json_value(ToonFullName const& toon)
{
    return {{"region", toon.region}, {"program_id", toon.program_id}, {"realm", toon.realm}, {"name", toon.name}};
}

} // namespace sc2

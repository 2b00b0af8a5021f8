#pragma once
#include "core/games/sc2/metadata/schema.h"
#include "core/games/sc2/native/protocol.h"

#include <string>

namespace sc2::testing {

/// The built-in protocol with additional types, which are written like those in the schema file.
inline CoreResult<NativeProtocol> protocol_with(std::string_view more_types)
{
    return NativeProtocol::load(std::string(builtin_schema_text()) + "\n" + std::string(more_types));
}

} // namespace sc2::testing

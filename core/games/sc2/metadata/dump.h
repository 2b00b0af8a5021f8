#pragma once
#include "core/games/sc2/metadata/metadata.h"

#include <cstddef>
#include <map>
#include <vector>

namespace sc2 {

/// Type descriptions in the game's binary format, with an index of where each record starts and ends. The content is
/// untrusted.
struct MetadataDump {
    using Ends = std::map<std::size_t, std::size_t>;

    Bytes image;
    /// By type id.
    std::vector<std::size_t> record_offsets;
    Ends record_ends;
    /// By type id: the string record with the offsets of the type's name and its members' names. 0 if there is none.
    std::vector<std::size_t> string_offsets;
    Ends string_record_ends;
    /// The names are between this position and the end of the image.
    std::size_t string_region_start = 0;

    CoreResult<NativeTypeDescription> parse_type_description(TypeId) const;

    /// All types, with the same lookups as for a schema file.
    CoreResult<NativeMetadata> to_metadata() const;
};

} // namespace sc2

#pragma once
#include "core/games/sc2/metadata/metadata.h"

#include <cstddef>
#include <map>
#include <vector>

namespace sc2 {

/// The types in the binary form in which the game carries them, with an index of where each begins and ends.
/// Nothing in it is trusted.
struct MetadataDump {
    using Ends = std::map<std::size_t, std::size_t>;

    Bytes image;
    /// By type id.
    std::vector<std::size_t> record_offsets;
    Ends record_ends;
    /// By type id: where the offsets of the type's name and its members' names stand, or 0 if it has none.
    std::vector<std::size_t> string_offsets;
    Ends string_record_ends;
    /// The names lie from here to the end of the image.
    std::size_t string_region_start = 0;

    CoreResult<NativeTypeDescription> parse_type_description(TypeId) const;

    /// All types, behind the same look-ups as those of a schema file.
    CoreResult<NativeMetadata> to_metadata() const;
};

} // namespace sc2

#pragma once
#include "core/games/sc2/native/records/testing/record_bits.h"

#include <string_view>
#include <vector>

namespace sc2::testing {

/// The bits of one record, and the record that they decode to.
struct Specimen {
    enum class Content {
        /// Everything in the bits is kept in the record, so encoding the record gives the same bits.
        Plain,
        /// The bits also have values that the record doesn't keep.
        Rich,
    };

    std::string_view name;
    Content content;
    RecordBits bits;
    NativeRecord record;
};

/// At least one for every typed route.
std::vector<Specimen> const& specimens();
Specimen const& specimen_named(std::string_view);

/// One entry of a list of groups, with 40 members of whom 3 are online.
void write_club(RecordBits&, std::uint32_t id, std::string_view name, std::string_view tag = {},
                bool with_file = false);

/// A membership record with 1 to 64 members, who have 65,536 licences each. The licences of one member take 256 KiB.
RecordBits long_membership(std::size_t members);

} // namespace sc2::testing

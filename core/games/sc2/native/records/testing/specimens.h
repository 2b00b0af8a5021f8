#pragma once
#include "core/games/sc2/native/records/testing/record_bits.h"

#include <string_view>
#include <vector>

namespace sc2::testing {

/// The bits of one record, and what they mean.
struct Specimen {
    enum class Content {
        /// Nothing but the record: the realm writes these very bits.
        Plain,
        /// Also things that the record doesn't keep.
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

/// News of members who each have 65,536 licences, which take 256 KiB. There may be 64 such members.
RecordBits long_membership(std::size_t members);

} // namespace sc2::testing

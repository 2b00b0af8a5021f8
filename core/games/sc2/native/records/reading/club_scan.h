#pragma once
#include "core/games/sc2/native/protocol.h"
#include "core/games/sc2/native/records/club.h"
#include "core/games/sc2/native/records/wire/targets.h"
#include "core/games/sc2/native/records/wire/trace_sink.h"

#include <vector>

namespace sc2::layout {

/// The bit positions of one group and its fields.
struct ClubFieldPositions {
    BitRange club;
    BitRange club_id;
    BitRange name;
    BitRange kind;
    BitRange category;
    BitRange is_private;
};

struct ClubScan {
    std::vector<ClubSummary> clubs;
    std::vector<ClubFieldPositions> positions;
};

/// Reads a list of groups at fixed bit offsets, which are correct even where the schema is wrong. The schema only adds
/// the member counts, if it can decode the record. Bit 0 of the reader must be the record's first.
CoreResult<ClubScan> read_club_list(NativeProtocol const&, TypeId, bsn::BitReader&, ClubListEnd);

void trace_club_list(ClubScan const&, BitRange body, TraceSink&);

} // namespace sc2::layout

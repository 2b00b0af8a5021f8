/*
 * Copies byte arrays and club lists from the received bits into a record, with or without a trace.
 */
#include "core/games/sc2/native/records/reading/reading.h"

#include <algorithm>

namespace sc2::layout {

CoreResult<void> Reading::bytes(std::span<std::uint8_t> bytes)
{
    // A failed view returns before the copy, so the target stays as it was.
    std::ranges::copy(TRY(reader_.view_byte_aligned(bytes.size())), bytes.begin());
    return {};
}

CoreResult<void> Reading::club_list(NativeProtocol const& protocol, TypeId type, std::vector<ClubSummary>& clubs,
                                    ClubListEnd end, NoTrace)
{
    clubs = TRY(read_club_list(protocol, type, reader_, end)).clubs;
    return {};
}

CoreResult<void> Reading::club_list(NativeProtocol const& protocol, TypeId type, std::vector<ClubSummary>& clubs,
                                    ClubListEnd end, TraceSink& sink)
{
    auto scan = TRY(read_club_list(protocol, type, reader_, end));
    // Comes before the move, so that the trace gets the clubs too.
    trace_club_list(scan, {sink.start(), position()}, sink);
    clubs = std::move(scan.clubs);
    return {};
}

} // namespace sc2::layout

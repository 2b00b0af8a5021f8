#pragma once
#include "system/clock.h"

#include <cstdint>
#include <utility>

namespace session {

/// When to report rosters that have changed. A report copies every member, and in a full channel changes come by the
/// thousand: those that follow closely on a report wait for the next.
class RosterPause {
public:
    static constexpr auto length = 100ms;

    /// When this revision is to be reported; never, if it has been.
    Instant due(std::uint64_t revision) const { return revision == reported_ ? Instant::max() : end_; }

    /// With the report of this revision, a pause begins. Returns the revision reported before.
    std::uint64_t begin(std::uint64_t revision, Instant now)
    {
        end_ = now + length;
        return std::exchange(reported_, revision);
    }

    /// For when there is nothing more to gather, or a report can't wait.
    void end() { end_ = {}; }

private:
    std::uint64_t reported_ = 0;
    Instant end_;
};

} // namespace session

#pragma once
#include "system/clock.h"

#include <cstdint>
#include <utility>

namespace session {

/// Limits how often changed rosters are reported. A report copies every member, and a full channel changes thousands of
/// times, so changes shortly after a report wait for the next one.
class RosterPause {
public:
    static constexpr auto length = 100ms;

    /// When to report this revision; never, if it has been reported.
    Instant due(std::uint64_t revision) const { return revision == reported_ ? Instant::max() : end_; }

    /// Starts a pause after the report of this revision. Returns the revision reported before.
    std::uint64_t begin(std::uint64_t revision, Instant now)
    {
        end_ = now + length;
        return std::exchange(reported_, revision);
    }

    /// Ends the pause early, if no more changes are pending or a report can't wait.
    void end() { end_ = {}; }

private:
    std::uint64_t reported_ = 0;
    Instant end_;
};

} // namespace session

#pragma once

#include "core/games/sc2/chat/portrait_table.h"
#include "core/games/sc2/native/records/profile.h"
#include "system/clock.h"

#include <deque>

namespace sc2::chat {

/// Finds the portraits that presence doesn't contain, by reading each profile once. Limits the reads to a rate that the
/// service tolerates.
class Portraits {
public:
    struct Read {
        std::uint32_t request_id = 0;
        ProfileAddress address;
    };

    explicit Portraits(PortraitTable table) : table_(std::move(table)) {}

    std::optional<PortraitRef> portrait_at(std::optional<ProfileAddress> const&) const;

    void want_portrait(ProfileAddress const&);

    /// The reads to send now. They count as sent.
    std::vector<Read> take_due_reads(Instant now);

    /// Returns whether the answer has completed a read.
    bool on_answer(ProfileReadResponse const&);

private:
    struct Unanswered {
        ProfileAddress address;
        Instant sent_at;
    };

    void refill_budget(Instant now);
    std::size_t reads_in_flight(Instant now) const;
    std::optional<PortraitRef> portrait_in(ProfileReadResult const&) const;

    PortraitTable table_;
    /// Every profile whose portrait was requested.
    std::map<ProfileAddress, std::optional<PortraitRef>> catalog_;
    std::deque<ProfileAddress> read_queue_;
    /// By request id.
    std::map<std::uint32_t, Unanswered> unanswered_;
    std::uint32_t next_request_id_ = 1;
    double budget_ = 0;
    std::optional<Instant> budget_refilled_at_;
};

} // namespace sc2::chat

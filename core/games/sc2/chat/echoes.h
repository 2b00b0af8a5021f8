#pragma once

#include "system/clock.h"

#include <algorithm>
#include <deque>
#include <optional>
#include <vector>

namespace sc2::chat {

/// Recently sent lines or whispers. Each was shown when it was sent, so the service's copy must not be shown again.
template <class Said>
class Echoes {
public:
    void expect(Said said, Instant now) { expected_.push_back({std::move(said), now}); }

    /// Removes and returns the oldest entry that matches the service's copy. Each entry matches one copy.
    std::optional<Said> claim(auto is_copied, Instant now)
    {
        while (!expected_.empty() && now - expected_.front().sent_at > longest_wait)
            expected_.pop_front();
        auto const found = std::ranges::find_if(expected_, is_copied, &Expected::said);
        if (found == expected_.end())
            return std::nullopt;
        auto said = std::move(found->said);
        expected_.erase(found);
        return said;
    }

    /// Entries that were still waiting for their copy at `last_record`, the time of the last received record.
    std::vector<Said> outstanding(Instant last_record) const
    {
        std::vector<Said> all;
        for (auto const& [said, sent_at] : expected_)
            if (last_record - sent_at <= longest_wait)
                all.push_back(said);
        return all;
    }

    /// Removes and returns the oldest entry after a refusal. The service sends no copy of refused text.
    std::optional<Said> claim_refused(Instant now)
    {
        return claim([](Said const&) { return true; }, now);
    }

private:
    static constexpr auto longest_wait = 10s;

    struct Expected {
        Said said;
        Instant sent_at;
    };

    std::deque<Expected> expected_;
};

} // namespace sc2::chat

#pragma once

#include "system/clock.h"

#include <algorithm>
#include <deque>
#include <optional>
#include <vector>

namespace sc2::chat {

/// What the user has said lately. It was shown when it was sent, so the service's copy must not be shown again.
template <class Said>
class Echoes {
public:
    void expect(Said said, Instant now) { expected_.push_back({std::move(said), now}); }

    /// The oldest of which the service may have sent the copy. Each thing said accounts for one.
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

    /// What may still be on its way, if nothing more comes after `last_record`.
    std::vector<Said> outstanding(Instant last_record) const
    {
        std::vector<Said> all;
        for (auto const& [said, sent_at] : expected_)
            if (last_record - sent_at <= longest_wait)
                all.push_back(said);
        return all;
    }

    /// The oldest, of which there will be no copy.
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

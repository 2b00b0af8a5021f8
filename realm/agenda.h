#pragma once
#include "system/clock.h"

#include <functional>
#include <map>
#include <optional>

namespace realm {

/// The future actions of a world's residents. The owner must call `act` when the next action is due.
class Agenda {
public:
    explicit Agenda(Clock const& clock) : clock_(clock) {}

    void plan(Duration delay, std::function<void()> deed) { deeds_.emplace(clock_.now() + delay, std::move(deed)); }

    std::optional<Instant> next_deed() const
    {
        return deeds_.empty() ? std::nullopt : std::optional(deeds_.begin()->first);
    }

    /// Runs all actions that are due.
    void act()
    {
        while (!deeds_.empty() && deeds_.begin()->first <= clock_.now())
            deeds_.extract(deeds_.begin()).mapped()();
    }

private:
    Clock const& clock_;
    std::multimap<Instant, std::function<void()>> deeds_;
};

} // namespace realm

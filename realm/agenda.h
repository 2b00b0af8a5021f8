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

    void plan(Duration delay, std::function<void()> action)
    {
        actions_.emplace(clock_.now() + delay, std::move(action));
    }

    std::optional<Instant> next_due() const
    {
        return actions_.empty() ? std::nullopt : std::optional(actions_.begin()->first);
    }

    /// Runs all actions that are due.
    void act()
    {
        while (!actions_.empty() && actions_.begin()->first <= clock_.now())
            actions_.extract(actions_.begin()).mapped()();
    }

private:
    Clock const& clock_;
    std::multimap<Instant, std::function<void()>> actions_;
};

} // namespace realm

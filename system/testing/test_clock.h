/*
 * Adds one atomic elapsed time to two fixed starting points, so both kinds of time move in step.
 */
#pragma once

#include "system/clock.h"

#include <atomic>

/// A clock that only `advance` moves. Thread-safe.
class TestClock final : public Clock {
public:
    Instant now() const override { return Instant{24h} + elapsed_.load(); }
    WallTime wall() const override { return WallTime{1'700'000'000s} + elapsed_.load(); }

    void advance(Duration by)
    {
        auto before = elapsed_.load();
        // A failed exchange reloads `before`, so concurrent advances all add up.
        while (!elapsed_.compare_exchange_weak(before, before + by)) {
        }
    }

private:
    std::atomic<Duration> elapsed_{};
};

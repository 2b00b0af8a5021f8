#pragma once

#include "system/clock.h"

// Animations keep no timers: each frame turns the time since a stored start into a progress from 0 to 1.

namespace ui {

/// The share of `duration` that has passed since `start`, from 0 to 1. A zero duration gives 1.
float linear_progress(Instant start, Instant now, Duration duration);

/// `linear_progress`, eased with `ease_in_out_quad`.
float eased_progress(Instant start, Instant now, Duration duration);

constexpr float ease_in_out_quad(float x)
{
    return x < 0.5f ? 2 * x * x : 1 - (2 - 2 * x) * (2 - 2 * x) / 2;
}

/// The timing curve from (0, 0) to (1, 1) with the control points (x1, y1) and (x2, y2), read at `x`.
float cubic_bezier(float x1, float y1, float x2, float y2, float x);

/// Progress that stays 0 until `delay` has passed, then rises steeply and levels off.
float ease_out_progress(Duration elapsed, Duration delay, Duration duration);

} // namespace ui

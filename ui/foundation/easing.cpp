/*
 * Turns elapsed time into progress: a share of the duration, clamped to 0 and 1, is shaped by a
 * quadratic or a Bézier curve. The functions keep no state.
 */
#include "ui/foundation/easing.h"

#include <algorithm>
#include <cmath>

namespace ui {
namespace {

constexpr int bisection_steps = 24;
constexpr float bisection_tolerance = 0.0005f;

float share_of(Duration elapsed, Duration duration)
{
    using Seconds = std::chrono::duration<float>;
    // Avoids a division by zero and makes an animation without a duration complete at once.
    if (duration <= Duration::zero())
        return 1;
    return std::clamp(Seconds(elapsed) / Seconds(duration), 0.0f, 1.0f);
}

/// One coordinate of the curve at the parameter `t`.
float bezier_coordinate(float first_control, float second_control, float t)
{
    float const rest = 1 - t;
    return 3 * rest * rest * t * first_control + 3 * rest * t * t * second_control + t * t * t;
}

} // namespace

float linear_progress(Instant start, Instant now, Duration duration)
{
    return share_of(now - start, duration);
}

float eased_progress(Instant start, Instant now, Duration duration)
{
    return ease_in_out_quad(linear_progress(start, now, duration));
}

float cubic_bezier(float x1, float y1, float x2, float y2, float x)
{
    // Searches for the `t` at which the curve's horizontal coordinate is `x`. Halving needs that
    // coordinate to rise with `t`, as it does for `x1` and `x2` from 0 to 1.
    float low = 0, high = 1, t = x;
    for (int step = 0; step < bisection_steps; ++step) {
        float const reached = bezier_coordinate(x1, x2, t);
        if (std::abs(reached - x) < bisection_tolerance)
            break;
        (reached < x ? low : high) = t;
        t = (low + high) / 2;
    }
    return bezier_coordinate(y1, y2, t);
}

float ease_out_progress(Duration elapsed, Duration delay, Duration duration)
{
    // Needed for a zero duration, for which `share_of` would give 1 even before the delay.
    if (elapsed < delay)
        return 0;
    return cubic_bezier(0.16f, 1, 0.3f, 1, share_of(elapsed - delay, duration));
}

} // namespace ui

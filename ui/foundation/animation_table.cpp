/*
 * Scrolls titles by storing only the last animation of each id and computing its offset from the
 * instant the caller passes in. A new scroll replaces the stored one and begins at the offset that
 * one has reached, so a reversal does not jump.
 */
#include "ui/foundation/animation_table.h"

#include "ui/foundation/easing.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace ui {
namespace {

constexpr float title_pixels_per_second = 55;
constexpr Duration shortest_title_scroll = 120ms;

bool is_negligible(float amount)
{
    return std::abs(amount) <= std::numeric_limits<float>::epsilon();
}

} // namespace

float FloatAnimation::value(Instant now) const
{
    return std::lerp(from, to, eased_progress(start, now, duration));
}

bool FloatAnimation::finished(Instant now) const
{
    // An instant before the start counts as no time passed, and a zero duration is finished at
    // once.
    return std::max(now, start) - start >= duration;
}

float AnimationTable::value(uint64_t id, Instant now) const
{
    auto const found = animations_.find(id);
    return found == animations_.end() ? 0 : found->second.value(now);
}

void AnimationTable::animate_to(uint64_t id, bool hovered, float distance, Instant now)
{
    if (distance <= 0)
        return;
    // Must be read before the entry is overwritten, since it comes from the old animation.
    float const present = value(id, now);
    float const target = hovered ? -distance : 0;
    // A title that is already at its target gets a zero duration. That also cancels a scroll begun at this instant.
    auto const duration =
        is_negligible(target - present) ? Duration::zero() : title_scroll_duration(std::abs(target - present));
    animations_[id] = {.start = now, .duration = duration, .from = present, .to = target};
}

void AnimationTable::prune(Instant now)
{
    // A title resting at a target other than 0 keeps its entry, because `value` gives 0 for an
    // unknown id.
    std::erase_if(animations_,
                  [now](auto const& entry) { return entry.second.finished(now) && is_negligible(entry.second.to); });
}

bool AnimationTable::running(Instant now) const
{
    return std::ranges::any_of(animations_, [now](auto const& entry) { return !entry.second.finished(now); });
}

Duration title_scroll_duration(float way)
{
    // 110 pixels take 2 s. 2 pixels would take 36 ms, so they get the shortest time.
    std::chrono::duration<double> const at_reading_speed(way / title_pixels_per_second);
    return std::max(std::chrono::round<Duration>(at_reading_speed), shortest_title_scroll);
}

} // namespace ui

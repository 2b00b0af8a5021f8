#pragma once

#include "system/clock.h"

#include <cstdint>
#include <map>

namespace ui {

/// A number that is animated from one value to another with `ease_in_out_quad`.
struct FloatAnimation {
    Instant start;
    Duration duration{};
    float from = 0, to = 0;

    float value(Instant now) const;
    bool finished(Instant now) const;
};

/// The scroll offsets of titles that are too long for their place, by title id. A title without an entry is at 0.
class AnimationTable {
public:
    float value(uint64_t id, Instant now) const;
    /// Starts a scroll from the current offset to `-distance` if hovered, else back to 0.
    void animate_to(uint64_t id, bool hovered, float distance, Instant now);
    /// Removes the titles that have scrolled back to 0.
    void prune(Instant now);
    void remove(uint64_t id) { animations_.erase(id); }

    bool running(Instant now) const;
    size_t size() const { return animations_.size(); }

private:
    std::map<uint64_t, FloatAnimation> animations_;
};

/// The time a title takes to scroll by `way` pixels.
Duration title_scroll_duration(float way);

} // namespace ui

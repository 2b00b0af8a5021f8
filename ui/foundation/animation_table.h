#pragma once

#include "system/clock.h"

#include <cstdint>
#include <map>

namespace ui {

/// A number on its way from one value to another, eased at both ends.
struct FloatAnimation {
    Instant start;
    Duration duration{};
    float from = 0, to = 0;

    float value(Instant now) const;
    bool finished(Instant now) const;
};

/// How far each of a view's long titles is scrolled. A title without an entry rests at 0.
class AnimationTable {
public:
    float value(uint64_t id, Instant now) const;
    /// Sets off from the present value towards `-distance` while hovered, and back to 0 otherwise.
    void animate_to(uint64_t id, bool hovered, float distance, Instant now);
    /// Forgets what has come to rest at 0.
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

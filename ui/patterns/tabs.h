#pragma once

#include "system/clock.h"
#include "ui/foundation/animation_table.h"

#include <optional>
#include <span>
#include <string_view>
#include <vector>

namespace ui {

/// `markers` is 1 for a tab that draws a bullet after its label.
float tab_width(std::string_view label, uint8_t markers);

/// The animation of tabs that make way for a dragged tab: the sideways shift of each list position.
struct TabWidthTransition {
    static constexpr Duration duration = 160ms;

    Instant started;
    std::vector<float> from, to;

    std::vector<float> sample(Instant now) const;
};

/// The list positions of a tab before and after a drag, which may be equal.
struct TabMove {
    size_t from = 0, to = 0;
    bool operator==(TabMove const&) const = default;
};

/// The dragging of a strip's tabs. Its owner records the press, and cancels the drag when its list of tabs changes.
struct TabStripState {
    struct Press {
        size_t position = 0;
        float x = 0; ///< of the pointer
    };
    struct Drag {
        size_t position = 0;
        float x = 0; ///< distance from the tab's resting place
        size_t target = 0;
    };

    std::optional<Press> press;
    std::optional<Drag> drag;
    std::optional<TabWidthTransition> transition;

    /// `widths` has an entry for each list position, and none for a tab that is not drawn.
    void drag_to(float pointer_x, std::span<std::optional<float> const> widths, Instant now);
    /// Corrects the drag after the strip has scrolled by `way` under a pointer that stood still.
    void scroll_under_drag(float way, std::span<std::optional<float> const> widths, Instant now);
    /// Ends the drag. Returns none if no tab was being dragged.
    std::optional<TabMove> finish_drag();
    void cancel_drag() { *this = {}; }

    /// The current sideways shift of the tab at this position.
    float shift(size_t position, Instant now) const;
    /// Whether tabs are still making way.
    bool running(Instant now) const;
};

/// Updates the hovered tab. Scrolls its title, if that is `overflow` pixels too long, to the end or back.
void on_tab_hover(std::optional<uint64_t>& hovered_tab, AnimationTable& title_scrolls, uint64_t tab_id, float overflow,
                  bool hovered, Instant now);

} // namespace ui

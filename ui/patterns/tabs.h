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

/// Tabs making way for the dragged one: how far each list position is shifted sideways.
struct TabWidthTransition {
    static constexpr Duration duration = 160ms;

    Instant started;
    std::vector<float> from, to;

    std::vector<float> sample(Instant now) const;
};

/// A tab goes from one list position to another, which may be the same.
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
        float x = 0; ///< from the tab's place of rest
        size_t target = 0;
    };

    std::optional<Press> press;
    std::optional<Drag> drag;
    std::optional<TabWidthTransition> transition;

    /// `widths` has an entry for each list position, and none for a tab that is not drawn.
    void drag_to(float pointer_x, std::span<std::optional<float> const> widths, Instant now);
    /// The strip has scrolled on by `way` while the pointer stood still.
    void scroll_under_drag(float way, std::span<std::optional<float> const> widths, Instant now);
    /// None when no drag was under way.
    std::optional<TabMove> finish_drag();
    void cancel_drag() { *this = {}; }

    /// How far the tab at this position has made way.
    float shift(size_t position, Instant now) const;
    /// Whether tabs are still making way.
    bool running(Instant now) const;
};

/// Notes which tab is under the pointer, and scrolls a title that is `overflow` pixels too long to its end or back.
void on_tab_hover(std::optional<uint64_t>& hovered_tab, AnimationTable& title_scrolls, uint64_t tab_id, float overflow,
                  bool hovered, Instant now);

} // namespace ui

/*
 * Sizes tabs by their labels, and works out how a strip's tabs move while one of them is dragged.
 * `drag_to` turns the pointer's distance from the recorded press into a target position, and
 * starts a transition when that target changes. `shift` and `running` read the transition at the
 * instant they are given, so nothing has to advance it between frames. `finish_drag` reports the
 * move and clears the whole state, including the press.
 */
#include "ui/patterns/tabs.h"

#include "system/unicode.h"
#include "ui/foundation/easing.h"

#include <algorithm>
#include <cmath>

namespace ui {
namespace {

constexpr float narrowest_tab = 182, widest_tab = 258;
constexpr float tab_trim_width = 98, letter_width = 8.1f;
constexpr size_t letters_per_marker = 3;
constexpr float drag_threshold = 4;

using Widths = std::span<std::optional<float> const>;

// Tabs that are not drawn add no width, but the tab at `position` itself must be drawn. For widths
// of 182, 200 and 258 the centres are 91, 282 and 511.
float resting_centre(Widths widths, size_t position)
{
    float left = 0;
    for (auto const width : widths.first(position))
        left += width.value_or(0);
    return left + *widths[position] / 2;
}

/// The furthest tab whose centre the dragged tab's centre has passed.
size_t drop_target(Widths widths, size_t dragged, float x)
{
    // Both scans begin at the outermost tab, so the first hit is the furthest tab passed. They
    // compare with resting centres, not shifted ones, so tabs that are making way do not change
    // the result.
    float const centre = resting_centre(widths, dragged) + x;
    for (size_t position = 0; position < dragged; ++position)
        if (widths[position] && centre < resting_centre(widths, position))
            return position;
    for (size_t position = widths.size() - 1; position > dragged; --position)
        if (widths[position] && centre > resting_centre(widths, position))
            return position;
    return dragged;
}

/// The sideways shift of each tab. A tab that the dragged tab has passed moves by the dragged tab's width.
std::vector<float> shifts_making_way(Widths widths, size_t dragged, size_t target)
{
    std::vector<float> shifts(widths.size());
    for (size_t position = std::min(dragged, target); position <= std::max(dragged, target); ++position)
        if (position != dragged && widths[position])
            shifts[position] = target > dragged ? -*widths[dragged] : *widths[dragged];
    return shifts;
}

} // namespace

float tab_width(std::string_view label, uint8_t markers)
{
    // The upper-case form is counted because it can be longer: "ß" becomes two letters. Fourteen
    // letters give 98 + 14 * 8.1 = 211.4; up to 10 letters the lower limit applies, and from 20
    // the upper one.
    size_t const letters = unicode::character_count(unicode::to_upper(label)) + letters_per_marker * markers;
    return std::clamp(std::fma(letter_width, static_cast<float>(letters), tab_trim_width), narrowest_tab, widest_tab);
}

std::vector<float> TabWidthTransition::sample(Instant now) const
{
    float const progress = eased_progress(started, now, duration);
    std::vector<float> shifts(std::min(from.size(), to.size()));
    for (size_t position = 0; position < shifts.size(); ++position)
        shifts[position] = std::lerp(from[position], to[position], progress);
    return shifts;
}

void TabStripState::drag_to(float pointer_x, Widths widths, Instant now)
{
    auto const drawn_tabs = std::ranges::count_if(widths, [](auto width) { return width.has_value(); });
    if (!press || drawn_tabs < 2 || press->position >= widths.size() || !widths[press->position])
        return;
    float const x = pointer_x - press->x;
    // The threshold only delays the start. Once a drag runs, the tab may come back to within 4 of
    // its place.
    if (!drag && std::abs(x) < drag_threshold)
        return;

    size_t const dragged = press->position;
    size_t const target = drop_target(widths, dragged, x);
    if (target != (drag ? drag->target : dragged)) {
        // The new transition starts from the shifts of this instant, so that tabs which turn round
        // midway do not jump. `from` is filled up with zeros, because `sample` stops at the
        // shorter of the two lists.
        auto present = transition ? transition->sample(now) : std::vector<float>{};
        present.resize(widths.size());
        transition = {now, std::move(present), shifts_making_way(widths, dragged, target)};
    }
    drag = {dragged, x, target};
}

void TabStripState::scroll_under_drag(float way, Widths widths, Instant now)
{
    if (!press || !drag)
        return;
    // The pointer's place is recovered before the press moves. With a press at 100, a drag of 30
    // and a `way` of 10, the pointer is at 130, the press moves to 90 and the drag grows to 40.
    float const pointer_x = press->x + drag->x;
    press->x -= way;
    drag_to(pointer_x, widths, now);
}

std::optional<TabMove> TabStripState::finish_drag()
{
    // Copied first, because `cancel_drag` clears every member.
    auto const finished = drag;
    cancel_drag();
    if (!finished)
        return std::nullopt;
    return TabMove{finished->position, finished->target};
}

float TabStripState::shift(size_t position, Instant now) const
{
    auto const shifts = transition ? transition->sample(now) : std::vector<float>{};
    return position < shifts.size() ? shifts[position] : 0;
}

bool TabStripState::running(Instant now) const
{
    return transition && now - transition->started < TabWidthTransition::duration;
}

void on_tab_hover(std::optional<uint64_t>& hovered_tab, AnimationTable& title_scrolls, uint64_t tab_id, float overflow,
                  bool hovered, Instant now)
{
    // The leave event of one tab may come after the enter event of the next, so a tab clears the
    // mark only if it still holds it.
    if (hovered)
        hovered_tab = tab_id;
    else if (hovered_tab == tab_id)
        hovered_tab.reset();
    title_scrolls.animate_to(tab_id, hovered, overflow, now);
}

} // namespace ui

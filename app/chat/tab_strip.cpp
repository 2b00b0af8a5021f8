/*
 * Draws a strip of tabs from labels and a `TabMotion`, and turns pointer events into changes of
 * that `TabMotion` or calls of the strip's callbacks. `TabStrip::fill` builds an item for each
 * drawn label, with its fades and offsets computed for the window's current time, then adds the
 * drag listeners and the area for dragging the window. The listeners hold a pointer to the
 * `TabMotion` and copies of the callbacks and widths, so they don't need the `TabStrip` after
 * `fill` returns. Closing a tab only starts its animation here; `TabSet::take` removes the tab.
 */
#include "app/chat/tab_strip.h"

#include "toolkit/window.h"
#include "ui/foundation/easing.h"

namespace app {

using namespace toolkit;

namespace {

/// The width of the bar that tabs always leave free for dragging the window.
constexpr float least_drag_room = 48;
// No fade may last longer than `TabMotion::switch_time`, because `TabMotion::settle` stops
// counting a switch as running after that time.
constexpr Duration panel_fade = 185ms, line_fade = 210ms, glow_fade = TabMotion::switch_time;

ui::SelectionArt selection_art(std::optional<Instant> switched_at, Instant now)
{
    if (!switched_at)
        return {};
    return {ui::eased_progress(*switched_at, now, panel_fade), ui::eased_progress(*switched_at, now, line_fade),
            ui::eased_progress(*switched_at, now, glow_fade)};
}

/// The tab to select when the tab at `position` closes: the next one, or else the previous one.
std::optional<size_t> neighbour_of(std::span<TabLabel const> labels, size_t position)
{
    // The loop replaces its candidate until one lies beyond `position`. With four drawn tabs,
    // position 1 gives 0, then 2, which ends the loop; position 3 gives 0, 1 and finally 2. The
    // result is empty if no other tab is drawn.
    std::optional<size_t> neighbour;
    for (size_t other = 0; other < labels.size() && neighbour.value_or(0) <= position; ++other)
        if (labels[other].drawn && other != position)
            neighbour = other;
    return neighbour;
}

void add_listeners(ui::ChannelTabItem& tab, TabStrip const& strip, size_t position)
{
    auto* const motion = &strip.motion;
    tab.on_press = [motion, position](Event const& press) {
        if (!motion->closing)
            motion->strip.press = {position, press.x};
    };
    tab.on_click = [position, select = strip.on_select] { select(position); };
    tab.on_hover = [motion, id = tab.tab_id](ui::TabHover hover) {
        ui::on_tab_hover(motion->hovered, motion->title_scrolls, id, hover.overflow, hover.hovered,
                         current_window().now());
    };
    tab.on_close = [motion, id = tab.tab_id, neighbour = neighbour_of(strip.labels, position),
                    selected = strip.selected == position, fall_back = strip.on_fall_back](Event const& click) {
        // Recorded even if the click closes nothing because another tab is still closing.
        motion->closed_at = click.position();
        if (motion->closing) // Only one tab closes at a time.
            return;
        motion->strip.cancel_drag();
        motion->closing = {id, click.window->now()};
        // The closing tab is still in the list, so the neighbour's position needs no correction.
        if (selected && neighbour)
            fall_back(*neighbour);
    };
}

ui::ChannelTabItem tab_item(TabStrip const& strip, size_t position, Instant now)
{
    auto const& motion = strip.motion;
    auto const& label = strip.labels[position];
    ui::ChannelTabItem tab{
        .tab_id = label.tab_id,
        .title = label.title,
        .kind = label.kind,
        .selected = strip.selected == position,
        .hovered = motion.hovered == label.tab_id,
        .unread = label.unread,
        .art = selection_art(motion.switched_at, now),
        .title_offset = motion.title_scrolls.value(label.tab_id, now),
        .x_shift = motion.strip.shift(position, now),
    };
    if (auto const& drag = motion.strip.drag; drag && drag->position == position)
        tab.drag_x = drag->x;
    if (motion.is_closing(label.tab_id))
        tab.closing = ui::eased_progress(motion.closing->started, now, ClosingTab::length);
    add_listeners(tab, strip, position);
    return tab;
}

std::vector<std::optional<float>> widths_of(std::span<TabLabel const> labels)
{
    // Undrawn tabs get an empty entry, so that an index here is also a position in `labels`.
    std::vector<std::optional<float>> widths;
    for (auto const& label : labels)
        widths.push_back(label.drawn ? std::optional(ui::tab_width(label.title, label.unread)) : std::nullopt);
    return widths;
}

/// Adds the listeners for dragging tabs. They also receive events outside the strip, so that every release ends a drag.
Element with_dragging(Element tabs, TabStrip const& strip)
{
    auto* const motion = &strip.motion;
    auto const follow = [motion, widths = widths_of(strip.labels)](Event const& move) {
        motion->strip.drag_to(move.x, widths, move.window->now());
    };
    // A drag that leaves the tab in its position counts as a click.
    auto const drop = [motion, move = strip.on_move, select = strip.on_select](Event const& end) {
        // Copied first, so that the choice below doesn't depend on what `finish_drag` does with
        // the press. A way from 1 to 3 moves the tab. Without a way, or with one from 1 to 1, the
        // pressed tab is selected, but only if the release was inside.
        auto const press = motion->strip.press;
        if (auto const way = motion->strip.finish_drag(); way && way->from != way->to)
            move(*way);
        else if (press && end.inside)
            select(press->position);
    };
    auto const end_click = [motion] { motion->strip.cancel_drag(); };
    // Another program may receive the mouse release. Then the next move without a pressed button ends the drag.
    auto const let_go = [motion](Event const& move) {
        if (!move.left_held)
            motion->strip.cancel_drag();
    };
    tabs.on(Event::Drag, follow, Where::Anywhere).on(Event::Drop, drop, Where::Anywhere);
    tabs.on(Event::Click, end_click, Where::Anywhere);
    if (motion->strip.drag)
        tabs.on(Event::Move, let_go, Where::Anywhere);
    return tabs;
}

} // namespace

Element TabStrip::fill(Element bar, Window const& window) const
{
    // In a viewport 1000 wide, with `left` 80 and 140 reserved at the right, the tabs get 1000 -
    // 80 - 48 - 140 = 732.
    ui::ChannelTabs tabs{.on_add = on_add,
                         .x_offset = left,
                         .room = window.viewport().w - left - least_drag_room - right_reserved,
                         .style = style,
                         .closed_at = motion.closed_at};
    tabs.on_scroll_under_drag = [state = &motion.strip, widths = widths_of(labels)](float way) {
        state->scroll_under_drag(way, widths, current_window().now());
    };
    // Skipped labels still count: if the second of three is undrawn, the items have positions 0
    // and 2.
    for (size_t position = 0; position < labels.size(); ++position)
        if (labels[position].drawn)
            tabs.tabs.push_back(tab_item(*this, position, window.now()));
    auto const drag_region = div().id("window-drag-region").absolute().top(0).bottom(0).area(Area::Drag);
    return bar.child(with_dragging(tabs.render(), *this)).child(drag_region.left(tabs.right()).right(right_reserved));
}

} // namespace app

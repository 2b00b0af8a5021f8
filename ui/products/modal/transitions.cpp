/*
 * Puts a modal's panel in a box of fixed size and animates it in or out, and fades the dimmer
 * behind it. A `Passage` picks the opening or closing half of a `Plays` pair, whose id and motion
 * go to `Element::animate`; the animator then turns the progress `t` into opacity, position or
 * size. The blinking style reads its keyframes in hard steps, the scanning style eases between
 * them, and the others compute their pose directly. No closing motion may last longer than
 * `closing_time`, because the owner may stop drawing the modal after that.
 */
#include "ui/products/modal/transitions.h"

#include "ui/foundation/easing.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace ui::modal {

using namespace toolkit;

namespace {

/// An animation. Each has its own id, so that it starts from the beginning when it replaces another one.
struct Play {
    char const* id;
    Motion motion;
};

struct Plays {
    Play opening, closing;

    Play const& operator[](Passage passage) const { return passage == Passage::Opening ? opening : closing; }
};

constexpr Plays fade{{"shared-modal-fade-open", {150ms, ease_in_out_quad}},
                     {"shared-modal-fade-close", {150ms, ease_in_out_quad}}};
constexpr Plays dimmer{{"shared-modal-dimmer-open", {160ms, ease_in_out_quad}},
                       {"shared-modal-dimmer-close", {140ms, ease_in_out_quad}}};
constexpr Plays power{{"shared-modal-sc2-open", {450ms}}, {"shared-modal-sc2-close", {closing_time}}};
constexpr Plays alarm_power{{"shared-modal-alarm-open", {450ms}}, {"shared-modal-alarm-close", {closing_time}}};
constexpr Plays blink{{"shared-modal-scr-open", {340ms}}, {"shared-modal-scr-close", {closing_time}}};
constexpr Plays drop{{"shared-modal-wc3-open", {420ms}}, {"shared-modal-wc3-close", {240ms}}};

constexpr Color dimmer_color = rgba(0x00030552);

/// A keyframe: a value at one moment of an animation.
struct Key {
    // Milliseconds in the tables given to `eased`, but a fraction of the whole duration in the
    // blink tables. Keys must stand in ascending order, since both readers search them by
    // bisection.
    float at;
    float value;
};

/// The value of the last keyframe before `at`, without easing.
float stepped(std::span<Key const> keys, float at)
{
    // The search passes over a key that lies exactly at `at`, so a key counts from its own moment
    // on. In `blink_on`, 0.4 lies between the keys at 0.35 and 0.5 and gives 0.25.
    auto const next = std::ranges::upper_bound(keys, at, {}, &Key::at);
    return next == keys.begin() ? 0 : std::prev(next)->value;
}

/// The value at `at`, eased from each keyframe to the next.
float eased(std::initializer_list<Key> keys, float at)
{
    // Outside the keys the nearest value holds, so a track may start late or end early. There must
    // be at least one key.
    auto const* next = std::ranges::upper_bound(keys, at, {}, &Key::at);
    if (next == keys.end())
        return std::prev(next)->value;
    if (next == keys.begin())
        return next->value;
    auto const& last = *std::prev(next);
    // Here last.at <= at < next->at, so the divisor is above zero. Halfway from {50, 28} to {210,
    // 416}, at 130, the result is 222.
    return std::lerp(last.value, next->value, ease_in_out_quad((at - last.at) / (next->at - last.at)));
}

// Both blink tables need the same number of keys: `scr_transition` chooses between them with a
// conditional expression, which yields an array that converts to a span only if the two types are
// equal.
constexpr Key blink_on[] = {{0, 0}, {0.2f, 1}, {0.35f, 0.25f}, {0.5f, 1}, {0.65f, 0.6f}, {0.8f, 1}};
constexpr Key blink_off[] = {{0, 1}, {0.3f, 0.3f}, {0.31f, 0.9f}, {0.56f, 0.15f}, {0.8f, 0.5f}, {0.81f, 0}};

/// The StarCraft II transition at one moment: the panel, and the rectangle that scans across it.
struct PowerPose {
    float panel_opacity;
    Size scan;
    float scan_opacity;
};

constexpr Size scan_seed{28, 2};
constexpr float scan_overhang = 16;
constexpr float folded_scan_overhang = 20;

// A short line appears, unfolds beyond the panel, and fades while the panel flickers to full light.
PowerPose powering_up(Size panel, float ms)
{
    // For a panel 400 wide, the line is 28 wide until 50 ms and 416 wide from 210 ms on. The
    // scan's opacity rises during the first 50 ms, then stays at 1 until its first key at 210 ms.
    return {
        .panel_opacity = eased({{50, 0}, {210, 0.18f}, {234, 0.74f}, {250.8f, 0.36f}, {450, 1}}, ms),
        .scan = {eased({{50, scan_seed.w}, {210, panel.w + scan_overhang}}, ms),
                 eased({{50, scan_seed.h}, {210, panel.h + scan_overhang}}, ms)},
        .scan_opacity = ms < 50 ? ms / 50 : eased({{210, 1}, {450, 0}}, ms),
    };
}

// The rectangle folds into a line while the panel goes dark; then the line shrinks and fades.
PowerPose powering_down(Size panel, float ms)
{
    // The first key repeats the size and opacity with which `powering_up` ends, so closing a fully
    // open panel starts without a jump. The last key, at 260 ms, coincides with `closing_time`.
    return {
        .panel_opacity = eased({{0, 1}, {160, 0}}, ms),
        .scan = {eased({{0, panel.w + scan_overhang}, {160, panel.w + folded_scan_overhang}, {260, scan_seed.w}}, ms),
                 eased({{0, panel.h + scan_overhang}, {160, scan_seed.h}}, ms)},
        .scan_opacity = eased({{0, 0}, {160, 1}, {260, 0}}, ms),
    };
}

struct ScanColors {
    Color fill, edge;
};

constexpr ScanColors calm_scan{rgba(0x006bd12e), rgb(0x33a8f0)};
constexpr ScanColors alarm_scan{rgba(0xd157032e), rgba(0xff7a0ee6)};

void pose_scan(Element scan, PowerPose const& pose, Size panel, ScanColors colors)
{
    float const edge = std::min(2.0f, pose.scan.h / 2); // top and bottom edge must not overlap
    // A scan larger than the panel gets negative insets: 416 over a panel of 400 starts at -8.
    scan.left((panel.w - pose.scan.w) / 2).top((panel.h - pose.scan.h) / 2).size(pose.scan.w, pose.scan.h);
    scan.bg(colors.fill).border(edge, colors.edge).opacity(pose.scan_opacity);
}

void drop_in(Element panel, float t)
{
    // The panel falls from -26 to 3 in the first 55% of the time and then rises from 3 to 0, so
    // both legs meet at the overshoot. Opacity reaches 1 with the landing, which leaves only
    // movement for the second leg.
    constexpr float landing = 0.55f, height = 26, overshoot = 3;
    auto const settle = [](float x) { return cubic_bezier(0.22f, 1, 0.36f, 1, x); };
    if (t < landing) {
        float const fallen = settle(t / landing);
        panel.top(std::lerp(-height, overshoot, fallen)).opacity(fallen);
    } else {
        panel.top(overshoot * (1 - settle((t - landing) / (1 - landing))));
    }
}

void slide_away(Element panel, float t)
{
    constexpr float depth = 14;
    float const gone = cubic_bezier(0.55f, 0, 0.85f, 0.4f, t);
    panel.top(depth * gone).opacity(1 - gone);
}

Element played(Element element, Play const& play, Fn<void(Element, float)> animator)
{
    return element.animate(play.id, play.motion, animator);
}

Element faded(Element element, Plays const& plays, Passage passage)
{
    return played(element, plays[passage],
                  [passage](Element self, float t) { self.opacity(passage == Passage::Opening ? t : 1 - t); });
}

Element holder(Size size)
{
    return div().size(size.w, size.h).fixed();
}

} // namespace

Element fade_transition(Element panel, Passage passage, Size size)
{
    return holder(size).child(faded(panel, fade, passage));
}

Element sc2_transition(Element panel, Passage passage, Size size, Dressing dressing)
{
    auto const& play = (dressing == Dressing::Alarm ? alarm_power : power)[passage];
    float const length_ms = play.motion.duration / 1ms;
    auto const scan = div().id("shared-modal-scan").absolute().radius(3);
    // The animation belongs to the box, so that one clock drives both panel and scan. The product
    // `t * length_ms` gives the milliseconds in which the keyframes are written.
    return played(holder(size).child(panel).child(scan), play, [=](Element, float t) {
        auto const pose = (passage == Passage::Opening ? powering_up : powering_down)(size, t * length_ms);
        panel.opacity(pose.panel_opacity);
        pose_scan(scan, pose, size, dressing == Dressing::Alarm ? alarm_scan : calm_scan);
    });
}

Element scr_transition(Element panel, Passage passage, Size size)
{
    return holder(size).child(played(panel, blink[passage], [passage](Element self, float t) {
        self.opacity(stepped(passage == Passage::Opening ? blink_on : blink_off, t));
    }));
}

Element wc3_transition(Element panel, Passage passage, Size size)
{
    return holder(size).child(played(panel, drop[passage], passage == Passage::Opening ? drop_in : slide_away));
}

Element dimmer_transition(Passage passage)
{
    return faded(div().cover().bg(dimmer_color), dimmer, passage);
}

} // namespace ui::modal

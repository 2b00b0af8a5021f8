/*
 * Implements the switches, pages and chat backgrounds of the settings. One table links each
 * `Setting` to its stored value and its knob's motion, so reading, drawing and toggling share a
 * single lookup. A toggle changes the value at once, and the knob follows from wherever it is at
 * that moment. `settle` then reports whether a knob or a page change is still moving.
 */
#include "app/state/settings.h"

#include "app/preferences/chat_backgrounds.h"
#include "app/state/timing.h"
#include "ui/foundation/easing.h"

#include <cmath>

namespace app {
namespace {

constexpr Duration switching_on_time = 170ms;
constexpr Duration switching_off_time = 120ms;
// The least share of the animation time, for a knob with only a short way to go. Less would look like a jump.
constexpr float least_share = 0.35f;

struct Switch {
    bool StoredSettings::*value;
    SwitchMotion Settings::*motion;
};

/// Indexed by `Setting`.
constexpr std::array switches{
    Switch{&Settings::show_chat_timestamps, &Settings::timestamps_motion},
    Switch{&Settings::show_join_leave_notifications, &Settings::join_leave_motion},
    Switch{&Settings::live_uplink_enabled, &Settings::live_motion},
};

constexpr Switch switch_of(Setting setting)
{
    return switches[static_cast<std::size_t>(setting)];
}

} // namespace

float SwitchMotion::position(bool on, Instant now) const
{
    // `on` matters only while no motion is stored. Otherwise `from` and `to` already describe the
    // way to the new value.
    if (!started_at)
        return on ? 1 : 0;
    return std::lerp(from, to, ui::eased_progress(*started_at, now, duration));
}

// `on` is the value before the flip, so this has to be called before the value changes.
void SwitchMotion::flip(bool on, Instant now)
{
    from = position(on, now);
    to = on ? 0 : 1;
    started_at = now;
    // A full way to "on" has share 1 and takes 170 ms. Switching off from position 0.6 takes 0.6 *
    // 120 = 72 ms. From 0.1, the least share applies: 0.35 * 120 = 42 ms.
    float const share = std::max(std::abs(to - from), least_share);
    duration = std::chrono::round<Duration>((on ? switching_off_time : switching_on_time) * double{share});
}

std::string_view Settings::chat_background_path(ProductKind product) const
{
    return chat_background_table[chat_backgrounds[index_of(product)]].image_path;
}

bool Settings::is_on(Setting setting) const
{
    return this->*switch_of(setting).value;
}

float Settings::knob_position(Setting setting, Instant now) const
{
    return (this->*switch_of(setting).motion).position(is_on(setting), now);
}

void Settings::show_page(std::size_t page)
{
    settings_page = page;
    // The scroll position and the hovered setting belong to the page that was shown before.
    settings_scroll->set_y(0);
    hovered_setting.reset();
}

void Settings::turn_to_page(std::size_t page, Instant now)
{
    if (page == settings_page)
        return;
    show_page(page);
    // Only turning a page sets this time. `show_page` alone, as used when the settings open,
    // starts no page animation.
    settings_page_changed_at = now;
}

Result<> Settings::toggle(Setting setting, Preferences const& preferences, Instant now)
{
    bool& on = this->*switch_of(setting).value;
    (this->*switch_of(setting).motion).flip(on, now);
    // The new value stays in effect even if saving it fails; the caller learns of that from the
    // result.
    on = !on;
    return preferences.save_setting(setting, on);
}

void Settings::choose_chat_background(ProductKind product, std::size_t row, Preferences const& preferences)
{
    // `chat_background_path` uses the stored row as an index without checking it, so a row outside
    // the table must not get in.
    if (row >= chat_background_table.size())
        return;
    chat_backgrounds[index_of(product)] = row;
    preferences.save_chat_background(product, row);
}

bool Settings::settle(Instant now)
{
    bool moving = runs_on(settings_page_changed_at, page_change_time, now);
    for (auto const& one : switches) {
        auto& motion = this->*one.motion;
        // `|=` calls `runs_on` for every switch, whereas `||` would skip the rest after the first
        // one that moves.
        moving |= runs_on(motion.started_at, motion.duration, now);
    }
    return moving;
}

} // namespace app

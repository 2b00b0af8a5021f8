/*
 * Translates GDK events into the toolkit's buttons, distances, key names and modifier flags. A key
 * press gives two answers: `key_name` names the key for shortcuts, from a Latin layout if Ctrl is
 * held, while `typed_character` gives the text that the key enters, in its original case.
 * `ClickCounter` alone keeps state between events: the last press, against which it compares the
 * next.
 */
#include "toolkit/internal/gtk/events.h"

#include "system/strings.h"
#include "system/unicode.h"
#include "toolkit/internal/drawing/owned.h"

#include <array>
#include <cmath>

namespace toolkit {
namespace {

constexpr float pixels_per_notch = 60;

/// Keys whose name is neither their character nor GDK's name in lower case.
constexpr std::array<std::pair<guint, char const*>, 20> key_names{{
    {GDK_KEY_Return, "enter"},       {GDK_KEY_KP_Enter, "enter"},    {GDK_KEY_ISO_Enter, "enter"},
    {GDK_KEY_ISO_Left_Tab, "tab"},   {GDK_KEY_space, "space"},       {GDK_KEY_Page_Up, "pageup"},
    {GDK_KEY_Page_Down, "pagedown"}, {GDK_KEY_KP_Page_Up, "pageup"}, {GDK_KEY_KP_Page_Down, "pagedown"},
    {GDK_KEY_KP_Up, "up"},           {GDK_KEY_KP_Down, "down"},      {GDK_KEY_KP_Left, "left"},
    {GDK_KEY_KP_Right, "right"},     {GDK_KEY_KP_Home, "home"},      {GDK_KEY_KP_End, "end"},
    {GDK_KEY_KP_Delete, "delete"},   {GDK_KEY_KP_Insert, "insert"},  {GDK_KEY_KP_Tab, "tab"},
    {GDK_KEY_KP_Space, "space"},     {GDK_KEY_KP_Begin, "begin"},
}};

// Empty for keys without a printable character, such as Escape, which makes `key_name` fall back
// to GDK's name.
std::string character_of(guint keyval)
{
    char32_t const character = gdk_keyval_to_unicode(keyval);
    return character == 0 || unicode::is_control(character) ? "" : unicode::encode(character);
}

/// With Ctrl, the key's value on a Latin layout of the user, so that Ctrl+C copies on a Cyrillic or Greek layout too.
guint shortcut_keyval(GdkEvent* event)
{
    guint const own = gdk_keyval_to_lower(gdk_key_event_get_keyval(event));
    // Keys that already give ASCII keep their value, as do keys without a character, such as the
    // arrows, for which GDK returns 0.
    if (!(gdk_event_get_modifier_state(event) & GDK_CONTROL_MASK) || gdk_keyval_to_unicode(own) <= 0x7f)
        return own;
    GdkKeymapKey* keys = nullptr;
    guint* keyvals = nullptr;
    int count = 0;
    gdk_display_map_keycode(gdk_event_get_display(event), gdk_key_event_get_keycode(event), &keys, &keyvals, &count);
    Owned<GdkKeymapKey, g_free> const owned_keys(keys);
    Owned<guint, g_free> const owned_keyvals(keyvals);
    // Level 0 is the key without Shift. Ctrl with the key for Cyrillic с (U+0441) finds Latin c
    // here if the user also has a Latin layout; otherwise the key's own value is returned.
    for (int index = 0; index < count; ++index)
        if (keys[index].level == 0 && keyvals[index] >= GDK_KEY_exclam && keyvals[index] <= GDK_KEY_asciitilde)
            return keyvals[index];
    return own;
}

} // namespace

Event with_modifiers(Event::Type type, GdkEvent* event)
{
    auto const held = [state = gdk_event_get_modifier_state(event)](GdkModifierType mask) {
        return (state & mask) != 0;
    };
    return {.type = type,
            .left_held = held(GDK_BUTTON1_MASK),
            .shift = held(GDK_SHIFT_MASK),
            .ctrl = held(GDK_CONTROL_MASK),
            .alt = held(GDK_ALT_MASK),
            .super = held(GDK_SUPER_MASK)};
}

Button button_of(GdkEvent* event)
{
    // A touch has no button number, so it must be handled before the button is read.
    if (gdk_event_get_event_type(event) == GDK_TOUCH_END)
        return Button::Left;
    switch (gdk_button_event_get_button(event)) {
    case GDK_BUTTON_PRIMARY: return Button::Left;
    case GDK_BUTTON_MIDDLE: return Button::Middle;
    case GDK_BUTTON_SECONDARY: return Button::Right;
    default: return Button::None;
    }
}

Point wheel_distance(GdkEvent* event)
{
    switch (gdk_scroll_event_get_direction(event)) {
    case GDK_SCROLL_UP: return {0, -pixels_per_notch};
    case GDK_SCROLL_DOWN: return {0, pixels_per_notch};
    case GDK_SCROLL_LEFT: return {-pixels_per_notch, 0};
    case GDK_SCROLL_RIGHT: return {pixels_per_notch, 0};
    case GDK_SCROLL_SMOOTH: break;
    }
    double dx = 0, dy = 0;
    gdk_scroll_event_get_deltas(event, &dx, &dy);
    // A wheel reports notches, so half a notch becomes 30 pixels; deltas in the other unit are
    // already pixels.
    float const unit = gdk_scroll_event_get_unit(event) == GDK_SCROLL_UNIT_WHEEL ? pixels_per_notch : 1;
    return {static_cast<float>(dx) * unit, static_cast<float>(dy) * unit};
}

std::string key_name(GdkEvent* event)
{
    if (gdk_key_event_is_modifier(event))
        return {};
    guint const keyval = shortcut_keyval(event);
    // The table comes first because space does have a character and would otherwise be named by
    // it.
    for (auto const& [named, name] : key_names)
        if (named == keyval)
            return name;
    if (std::string character = character_of(keyval); !character.empty())
        return character;
    char const* name = gdk_keyval_name(keyval);
    return strings::ascii_lower(name ? name : "");
}

std::string typed_character(GdkEvent* event)
{
    // Shift is left out, since it takes part in typing capitals.
    bool const is_shortcut = gdk_event_get_modifier_state(event) & (GDK_CONTROL_MASK | GDK_ALT_MASK | GDK_SUPER_MASK);
    return is_shortcut ? "" : character_of(gdk_key_event_get_keyval(event));
}

int ClickCounter::count(Event const& press, uint32_t milliseconds)
{
    int longest_pause = 0, farthest = 0;
    g_object_get(gtk_settings_get_default(), "gtk-double-click-time", &longest_pause, "gtk-double-click-distance",
                 &farthest, nullptr);
    // Unsigned subtraction stays right when the millisecond clock wraps: from 4294967290 to 10 is
    // 16. Distance is measured from the previous press, not from the first of the series.
    bool const goes_on = press.button == last_.button &&
                         milliseconds - last_time_ <= static_cast<uint32_t>(longest_pause) &&
                         std::hypot(press.x - last_.x, press.y - last_.y) <= static_cast<float>(farthest);
    // Must come before `last_ = press`, which replaces the old count. There is no upper limit: a
    // fourth quick press gives 4.
    int const clicks = goes_on ? last_.clicks + 1 : 1;
    last_ = press;
    last_time_ = milliseconds;
    return last_.clicks = clicks;
}

} // namespace toolkit

#pragma once

#include "toolkit/event.h"

#include <gtk/gtk.h>

#include <string>

namespace toolkit {

/// An event of this type with the modifiers that GDK reports.
Event with_modifiers(Event::Type, GdkEvent*);

Button button_of(GdkEvent*);
/// In pixels.
Point wheel_distance(GdkEvent*);
/// Empty for a modifier key.
std::string key_name(GdkEvent*);
std::string typed_character(GdkEvent*);

/// Counts the presses of a double or triple click, which GDK doesn't do.
class ClickCounter {
public:
    int count(Event const& press, uint32_t milliseconds);

private:
    Event last_;
    uint32_t last_time_ = 0;
};

} // namespace toolkit

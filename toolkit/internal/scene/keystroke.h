#pragma once

#include "toolkit/event.h"

namespace toolkit {

/// Parses a text such as "ctrl-shift-z" into a key event, whose `key` points into the text.
Event parse_keystroke(std::string_view);

bool is_keystroke(Event const&, std::string_view keys);

} // namespace toolkit

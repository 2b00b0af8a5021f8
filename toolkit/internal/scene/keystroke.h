#pragma once

#include "toolkit/event.h"

namespace toolkit {

/// The key event that a text such as "ctrl-shift-z" stands for. Its `key` points into the text.
Event parse_keystroke(std::string_view);

bool is_keystroke(Event const&, std::string_view keys);

} // namespace toolkit

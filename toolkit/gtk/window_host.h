#pragma once

#include "toolkit/desktop/desktop.h"

namespace toolkit {

/// Shows the scene in a window of the display.
std::unique_ptr<WindowHost> make_gtk_host(Scene&);

} // namespace toolkit

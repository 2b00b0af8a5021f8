#pragma once

#include "toolkit/internal/desktop/desktop.h"

namespace toolkit {

/// Shows the scene in a window of the display.
std::unique_ptr<WindowHost> make_gtk_host(Scene&);

} // namespace toolkit

#pragma once

#include "toolkit/element.h"

namespace app {

/// Covers its parent with `content`, which a live client fades in whenever `animation` was not in the last frame.
toolkit::Element animated_reveal(bool live, toolkit::Id wrapper, toolkit::Id animation, toolkit::Element content);

} // namespace app

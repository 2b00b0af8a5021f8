#pragma once

#include "toolkit/element.h"

// The two square buttons beside the composer. The caller gives them their listeners.

namespace ui::wc3 {

toolkit::Element clan_toggle(bool open);
toolkit::Element social_toggle(size_t friends_online, bool open);

} // namespace ui::wc3

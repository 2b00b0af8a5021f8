#pragma once

#include "toolkit/image.h"

#include <cstdint>
#include <string_view>

namespace ui {

enum class PresenceStatus : uint8_t { Available, Away, Busy, InGame, Offline, Unknown };

std::string_view presence_word(PresenceStatus);
toolkit::Image presence_icon(PresenceStatus);
toolkit::Color presence_color(PresenceStatus);
/// Whether people in this state are drawn faint, since they are unlikely to answer.
bool is_dimmed(PresenceStatus);

} // namespace ui

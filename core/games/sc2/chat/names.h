#pragma once

#include "core/games/sc2/chat/member_entry.h"

#include <string>

namespace sc2::chat {

/// "<Tag> Mira", or "User 42" for a member of whom only the handle is known.
std::string member_display_name(MemberEntry const&);

} // namespace sc2::chat

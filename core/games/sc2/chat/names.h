#pragma once

#include "core/games/sc2/chat/member_entry.h"

#include <string_view>

namespace sc2::chat {

/// "Mira" of "Mira#1234". Any other text stays whole.
std::string_view strip_discriminator(std::string_view name);

/// "<Tag> Mira", or "User 42" for a member of whom only the handle is known.
std::string member_display_name(MemberEntry const&);

} // namespace sc2::chat

#pragma once

#include "core/games/sc2/chat/channels.h"
#include "core/games/sc2/chat/party.h"
#include "core/games/sc2/chat/people.h"

namespace sc2::chat {

/// An invitation contains only the sender's presence id. Looks for a name among the members of the channels and the
/// party, then among the friends. Otherwise uses the first member who has already joined the inviting party.
std::optional<std::string> inviter_label(ChatInvite const&, Channels const&, Party const&, People const&);

} // namespace sc2::chat

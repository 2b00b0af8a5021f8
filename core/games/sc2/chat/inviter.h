#pragma once

#include "core/games/sc2/chat/channels.h"
#include "core/games/sc2/chat/party.h"
#include "core/games/sc2/chat/people.h"

namespace sc2::chat {

/// An invitation names its sender only by presence id. This looks for a name among the members of the channels and
/// of the party, then among the friends, and at last takes whoever sits in the inviting party already.
std::optional<std::string> inviter_label(ChatInvite const&, Channels const&, Party const&, People const&);

} // namespace sc2::chat

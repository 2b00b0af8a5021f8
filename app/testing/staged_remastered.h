#pragma once

#include "app/testing/staged_chat.h"

/// Takes a `StagedChat` over to StarCraft: Remastered.
namespace app::staged_remastered {

/// Shows that game, signed in.
void enter(StagedChat&);
/// Enters a channel with the first so many of `StagedChat::crowd`.
void join(StagedChat&, std::size_t members);
void hear(StagedChat&, scr::ScrChatMessage);

/// An evening in a public channel, with every kind of line and of member.
void stage_evening(StagedChat&);

} // namespace app::staged_remastered

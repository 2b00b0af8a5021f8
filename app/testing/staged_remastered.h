#pragma once

#include "app/testing/staged_chat.h"

/// Functions that show StarCraft: Remastered in a `StagedChat`.
namespace app::staged_remastered {

/// Shows StarCraft: Remastered, signed in.
void enter(StagedChat&);
/// Joins a channel with this many members of `StagedChat::crowd`.
void join(StagedChat&, std::size_t members);
void hear(StagedChat&, scr::ScrChatMessage);

/// Fills a public channel with every kind of line and member.
void stage_sample_chat(StagedChat&);

} // namespace app::staged_remastered

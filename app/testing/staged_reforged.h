#pragma once

#include "app/testing/staged_chat.h"

/// Functions that show Warcraft III in a `StagedChat`.
namespace app::staged_reforged {

/// Joins "Town Square" on slot 0, with this many members of `StagedChat::crowd`.
void join(StagedChat&, std::size_t members);
void hear(StagedChat&, wc3::Wc3Activity);

/// Fills "Town Square" with every kind of line and member. Adds two more tabs, friends and a clan.
void stage_sample_chat(StagedChat&);
/// Like `stage_sample_chat`, but with more tabs than fit and an account name that is too long.
void stage_crowded_chat(StagedChat&);

} // namespace app::staged_reforged

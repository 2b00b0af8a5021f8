#pragma once

#include "app/testing/staged_chat.h"

/// Takes a `StagedChat` over to Warcraft III.
namespace app::staged_reforged {

/// Enters "Town Square", on slot 0, with the first so many of `StagedChat::crowd`.
void join(StagedChat&, std::size_t members);
void hear(StagedChat&, wc3::Wc3Activity);

/// An evening in the Town Square, with every kind of line and of member, two more tabs, friends and a clan.
void stage_evening(StagedChat&);
/// The same with more tabs than fit, and a name that doesn't.
void stage_crowded_evening(StagedChat&);

} // namespace app::staged_reforged

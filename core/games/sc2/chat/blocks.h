#pragma once

#include "core/games/sc2/chat/events.h"
#include "core/games/sc2/native/records/friends.h"

#include <map>

namespace sc2::chat {

/// The accounts that the user has blocked.
class Blocks {
public:
    void add(AccountBlockPage const&);
    BlockList list() const;

private:
    std::map<std::uint32_t, BlockedAccount> by_account_;
};

} // namespace sc2::chat

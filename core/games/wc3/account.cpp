/*
 * Narrows the handles of a logon down to one: those of other titles go first, and the region is
 * consulted just when several remain.
 */
#include "core/games/wc3/account.h"

#include "core/games/wc3/game.h"

namespace wc3 {

using bgs::json::GameAccountRef;

CoreResult<GameAccountRef> select_game_account(std::span<GameAccountRef const> handles,
                                               std::optional<std::uint32_t> connected_region)
{
    std::vector<GameAccountRef> fitting(handles.begin(), handles.end());
    std::erase_if(fitting, [](auto& handle) { return handle.title_id != game.title_id; });
    if (fitting.empty())
        return fail(CoreError::Authentication, "logon named no WC3 game account");
    // A lone handle is kept whatever its region. If connected_region is empty, each handle
    // compares unequal to it, so none is left and the choice fails.
    if (fitting.size() > 1)
        std::erase_if(fitting, [&](auto& handle) { return handle.region != connected_region; });
    if (fitting.size() != 1)
        return fail(CoreError::Authentication, "logon named multiple WC3 game accounts");
    return fitting.front();
}

} // namespace wc3

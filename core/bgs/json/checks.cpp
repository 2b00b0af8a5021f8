#include "core/bgs/json/checks.h"

namespace bgs::json {

CoreResult<std::vector<GameAccountRef>> complete_game_accounts(std::span<GameAccountHandle const> handles)
{
    std::vector<GameAccountRef> accounts;
    for (auto const& handle : handles) {
        if (!handle.id)
            return fail(CoreError::Authentication, "game account has no id");
        if (!handle.title_id)
            return fail(CoreError::Authentication, "game account has no title id");
        if (!handle.region)
            return fail(CoreError::Authentication, "game account has no region");
        accounts.push_back({*handle.id, *handle.title_id, *handle.region});
    }
    return accounts;
}

} // namespace bgs::json

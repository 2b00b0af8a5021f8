#include "core/games/sc2/chat/blocks.h"

#include "core/safe_text.h"
#include "system/unicode.h"

namespace sc2::chat {

void Blocks::add(AccountBlockPage const& page)
{
    for (auto const& entry : page.entries) {
        auto const full_name = safe_optional_text(entry.full_name);
        auto name = safe_optional_text(entry.nickname)
                        .value_or(full_name.value_or("Account #" + std::to_string(entry.account_id)));
        by_account_[entry.account_id] = {std::move(name), full_name, entry.account_id};
    }
}

BlockList Blocks::list() const
{
    std::multimap<std::string, BlockedAccount> by_lower_name;
    for (auto const& [id, account] : by_account_)
        by_lower_name.emplace(unicode::to_lower(account.name), account);

    BlockList list;
    for (auto& [name, account] : by_lower_name)
        list.entries.push_back(std::move(account));
    return list;
}

} // namespace sc2::chat

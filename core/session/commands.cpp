#include "core/session/commands.h"

#include <algorithm>
#include <iterator>

namespace session {

std::vector<sc2::ConversationKey> ConnectRequest::rejoin_as(std::uint64_t account_id) const
{
    if (open_before.empty())
        return rejoin;
    if (auto const own = open_before.find(account_id); own != open_before.end())
        return own->second;
    std::vector<sc2::ConversationKey> open_to_all;
    std::ranges::copy_if(rejoin, std::back_inserter(open_to_all),
                         [](auto const& key) { return key.template is<sc2::ConversationKey::Public>(); });
    return open_to_all;
}

} // namespace session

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

bool is_foreign_host(std::string_view host, std::string_view service_domain)
{
    return host != service_domain && !host.ends_with(fmt::format(".{}", service_domain));
}

CoreError task_result_not_bytes_error()
{
    return {CoreError::BgsWire, "ProcessTask protobuf result is not bytes"};
}

CoreError task_without_endpoint_error()
{
    return {CoreError::BgsWire, "ProcessTask returned no endpoint URL"};
}

CoreError task_without_ticket_error()
{
    return {CoreError::BgsWire, "ProcessTask returned no ticket"};
}

} // namespace bgs::json

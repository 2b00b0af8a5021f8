#include "core/classic/handoff.h"

#include "system/strings.h"
#include "system/url.h"

namespace classic {

CoreResult<ClassicHandoff> check_classic_handoff(ClassicGame const& game, std::string_view address, SecretBytes ticket,
                                                 std::string_view service_domain)
{
    if (game.ticket_size && ticket.size() != *game.ticket_size)
        return fail(game.wire_error(fmt::format("classic handoff ticket is not {} bytes", *game.ticket_size)));
    auto url = Url::parse(address);
    if (!url)
        return fail(game.wire_error("ProcessTask returned an invalid classic URL"));
    if (url->scheme != "wss" || !url->user_info.empty())
        return fail(game.wire_error("classic handoff URL is not a clean wss URL"));
    if (is_foreign_host(url->host, strings::ascii_lower(service_domain)))
        return fail(game.wire_error(fmt::format("classic handoff URL is outside {}", service_domain)));

    auto path = url->path.substr(0, url->path.find_last_not_of('/') + 1).append(game.path_suffix);
    if (auto const query = std::exchange(url->query, std::nullopt))
        path += "?" + *query;
    url->fragment.reset();
    return ClassicHandoff{url->host, url->port_or_default(), std::move(path), std::move(ticket), url->to_string()};
}

bool is_foreign_host(std::string_view host, std::string_view domain)
{
    return host != domain && !host.ends_with(fmt::format(".{}", domain));
}

} // namespace classic

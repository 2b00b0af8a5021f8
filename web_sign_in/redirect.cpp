#include "web_sign_in/redirect.h"

#include "system/url.h"

#include <algorithm>

namespace web_sign_in {
namespace {

constexpr std::size_t longest_ticket = 1024;

bool is_ticket(std::string_view text)
{
    return text.size() <= longest_ticket && std::ranges::all_of(text, [](char c) { return c > ' ' && c <= '~'; });
}

/// Only the first "ST" parameter counts, even if its value is invalid.
std::optional<SecretBytes> find_sign_in_ticket(std::string_view query)
{
    auto pairs = parse_query(query);
    auto const first = std::ranges::find(pairs, "ST", &QueryPairs::value_type::first);
    auto ticket =
        first != pairs.end() && is_ticket(first->second) ? SecretBytes::copy_of(as_bytes(first->second)) : std::nullopt;
    for (auto& pair : pairs)
        wipe(pair.second);
    return ticket;
}

} // namespace

std::optional<SecretBytes> ticket_in(std::string_view address)
{
    auto const url = Url::parse(address);
    if (!url || url->scheme != "http" || url->host != "localhost" || url->port != 0 || !url->query)
        return std::nullopt;
    return find_sign_in_ticket(*url->query);
}

} // namespace web_sign_in

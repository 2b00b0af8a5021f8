#include "core/games/sc2/chat/depot.h"

#include "core/capture/capture.h"
#include "system/http/client.h"
#include "system/service_profile.h"
#include "system/strings.h"

#include <algorithm>

namespace sc2::chat {
namespace {

constexpr std::size_t largest_document = 1 << 20;

/// The parts of a content handle, as used in URLs.
struct Content {
    std::string usage;
    std::string region;
    std::string hash;
};

/// The text becomes part of a host name or a path, so only letters, digits and "-" are allowed.
Result<std::string> depot_fourcc_text(ByteView code, std::string_view field)
{
    std::string text(as_text(code));
    std::erase(text, '\0');
    constexpr std::string_view allowed = "abcdefghijklmnopqrstuvwxyz0123456789-";
    if (text.empty() || strings::ascii_lower(text).find_first_not_of(allowed) != text.npos)
        return fail(fmt::format("content handle has an invalid {}", field));
    return text;
}

Result<Content> newest_content(std::span<CacheStreamItem const> items)
{
    if (items.empty())
        return fail("Battle.net returned an empty catalog");
    // Searched from the back: if several items have the same time, the last one counts.
    auto const newest = std::ranges::max_element(items.rbegin(), items.rend(), {}, &CacheStreamItem::publication_time);

    ByteView const handle = newest->content_handle;
    auto usage = TRY(depot_fourcc_text(handle.first(4), "usage"));
    auto const region = TRY(depot_fourcc_text(handle.subspan(4, 4), "region"));
    return Content{std::move(usage), strings::ascii_lower(region), to_hex(handle.subspan(8))};
}

Result<Bytes> depot_get(http::Client const& web, std::string const& url)
{
    http::Request const request{
        .url = url, .headers = {{"Accept-Encoding", "identity"}}, .body_limit = largest_document};
    inspect::capture_http_request("GET", url, request.headers, {});
    auto response = web.send(request);
    if (!response) {
        auto const& failure = response.error();
        return fail(
            fmt::format("could not {} {}: {}", failure.while_reading_body ? "read" : "download", url, failure.text));
    }
    inspect::capture_http_response("GET", url, response->status, response->headers, response->body);
    if (!response->is_success())
        return fail(fmt::format("could not download {}: HTTP {}", url, response->status));
    return std::move(response->body);
}

Result<Bytes> fetch(ServiceProfile const& profile, std::span<CacheStreamItem const> items)
{
    auto const [usage, region, hash] = TRY(newest_content(items));
    auto const depot = TRY(profile.text(service_field::depot_host_suffix));
    http::NetworkClient const web(TRY(profile.trust_roots()));
    if (auto body = depot_get(web, fmt::format("https://{}{}/{}.{}", region, depot, hash, usage)))
        return body;

    auto const storage = TRY(profile.text(service_field::depot_storage_host_suffix));
    auto const folders = fmt::format("{}/{}/{}", hash.substr(0, 2), hash.substr(2, 2), hash.substr(4, 2));
    return depot_get(web, fmt::format("https://{}{}/{}/{}.{}", region, storage, folders, hash, usage));
}

} // namespace

CoreResult<Bytes> fetch_depot_content(ServiceProfile const& profile, std::span<CacheStreamItem const> items,
                                      std::string_view label)
{
    auto content = fetch(profile, items);
    if (!content)
        return fail(CoreError::Transport, "Battle.net {} catalog error: {}", label, content.error().text);
    return *std::move(content);
}

} // namespace sc2::chat
